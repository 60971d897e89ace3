import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Location } from '../data/location.model';
import { LocationService, mapTargetOf } from '../data/location.service';

@Component({
  selector: 'pv-location-chips',
  imports: [TranslatePipe],
  template: `
    <span class="material-icons" aria-hidden="true">place</span>
    <div class="names">
      @for (location of locations(); track $index) {
        @if (clickable() && mapTargetOf(location)) {
          <button
            type="button"
            class="chip"
            [attr.aria-label]="('LOCATION_CHIP_ARIA_LABEL' | translate) + ' ' + (location.location_name || '')"
            (click)="locationService.openLocation(location)"
          >
            <span>{{ location.location_name }}</span>
          </button>
        } @else {
          <span class="chip">{{ location.location_name }}</span>
        }
      }
    </div>
  `,
  styles: `
    @use 'colours';

    :host {
      display: flex;
      align-items: center;
      gap: var(--pv-space-1);
      font-size: var(--pv-font-small);
    }

    .names {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 0 var(--pv-space-1);
    }

    .material-icons {
      font-size: 18px;
    }

    .chip:not(:last-child)::after {
      content: ',';
    }

    button {
      position: relative;
      min-block-size: 24px;
      color: colours.on-card(link);
      font-weight: var(--pv-weight-medium);

      &:hover {
        text-decoration: underline;
      }

      // Extends the button's tap area into the free space above, but not over the locations of the previous line.
      &::before {
        content: '';
        position: absolute;
        z-index: -1;
        inset: calc(-1 * var(--pv-location-room-above, 0px)) 0 0;
      }
    }
  `,
})
export class LocationChipsComponent {
  readonly locations = input.required<readonly Location[]>();
  readonly clickable = input(true);

  protected readonly locationService = inject(LocationService);
  protected readonly mapTargetOf = mapTargetOf;
}
