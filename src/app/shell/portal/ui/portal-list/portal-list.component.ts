import { Component, inject, input, output } from '@angular/core';
import type { PortalApp } from '@core/portal/portal.model';
import { BusyDirective } from '@shared/directives/busy.directive';
import { PortalFacadeService } from '../../data/portal-facade.service';
import { PortalDateComponent } from '../portal-date.component';
import { PortalPictureComponent } from '../portal-picture.component';

/** Rows on a phone, a grid of cards on a wide screen. */
@Component({
  selector: 'pv-portal-list',
  imports: [BusyDirective, PortalDateComponent, PortalPictureComponent],
  template: `
    <ul class="pv-list-cards" role="list">
      @for (app of portalApps(); track app.id) {
        <li class="pv-card pv-portal-list-item-{{ app.related_app }}" [attr.data-row]="app.id">
          <pv-portal-picture glyph="phone_iphone" [src]="app.list_icon" />
          <div class="caption">
            <h2>
              <button
                type="button"
                class="pv-stretched"
                [pvBusy]="portal.isEntering(app)"
                (click)="goToPortalApp.emit(app)"
              >
                {{ app.app_name }}
              </button>
            </h2>
            <pv-portal-date [app]="app" />
          </div>
        </li>
      }
    </ul>
  `,
  styleUrl: './portal-list.component.scss',
})
export class PortalListComponent {
  readonly portalApps = input.required<PortalApp[]>();
  protected readonly portal = inject(PortalFacadeService);
  readonly goToPortalApp = output<PortalApp>();
}
