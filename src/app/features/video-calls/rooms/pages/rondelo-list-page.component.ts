import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SearchControl } from '@core/data/search/search-control';
import { filterItemsByTerm } from '@core/util/collections/filter-items';
import { IonContent } from '@ionic/angular/ion-content';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { SearchBarComponent } from '@shared/search-bar/search-bar.component';
import { throttleTime } from 'rxjs';
import { RondeloFacade } from '../data/rondelo-facade.service';
import { RondeloActions } from '../data/rondelo.actions';
import { RondeloService } from '../data/rondelo.service';
import { RondeloListItemComponent } from '../ui/rondelo-list-item/rondelo-list-item.component';

@Component({
  selector: 'pv-rondelo-list-page',
  imports: [IonContent, LoadStateComponent, PageComponent, RondeloListItemComponent, SearchBarComponent],
  template: `
    <pv-page>
      <pv-search-bar [search]="search" />
      <ion-content>
        <pv-load-state class="pv-column pv-column--wide" [status]="rooms().status" [empty]="!shownRooms().length">
          <ul>
            @for (room of shownRooms(); track room.id) {
              <li>
                <pv-rondelo-list-item
                  [room]="room"
                  [busy]="rondeloService.isOpening(room.id)"
                  (clickedRoom)="rondeloService.generateLinkAndOpenRoom($event)"
                />
              </li>
            }
          </ul>
        </pv-load-state>
      </ion-content>
    </pv-page>
  `,
  styles: `
    :host {
      --pv-no-data-padding: 0;
    }

    ul {
      display: grid;
      gap: var(--pv-space-4);

      @media (min-width: 769px) {
        grid-template-columns: 1fr 1fr;
      }
    }

    li {
      display: grid;
      min-block-size: 250px;

      &:last-child:nth-child(odd) {
        grid-column: 1 / -1;
      }
    }
  `,
})
export class RondeloListPageComponent {
  private readonly facade = inject(RondeloFacade);

  protected readonly rondeloService = inject(RondeloService);
  protected readonly search = new SearchControl();
  protected readonly rooms = toSignal(this.facade.getRooms(), { requireSync: true });
  private readonly term = toSignal(
    this.search.valueChanges.pipe(throttleTime(200, undefined, { leading: true, trailing: true })),
  );
  protected readonly shownRooms = computed(() => filterItemsByTerm(this.rooms().list, this.term(), ['name']));

  constructor() {
    onModulePage({
      enter: (moduleId) => {
        this.search.reset();
        this.facade.dispatch(RondeloActions.getRooms({ moduleId }));
      },
      leave: () => this.facade.dispatch(RondeloActions.leavePage()),
    });
  }
}
