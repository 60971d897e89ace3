import { Component, computed, input } from '@angular/core';
import type { Location } from '@features/maps/data/location.model';
import { LocationChipsComponent } from '@features/maps/ui/location-chips.component';
import { TranslatePipe } from '@ngx-translate/core';
import { sessionDateText } from './session-date-text';
import { TruncatedTextComponent } from './truncated-text.component';

@Component({
  selector: 'pv-session-title',
  imports: [LocationChipsComponent, TranslatePipe, TruncatedTextComponent],
  template: `
    <h1>{{ title() }}</h1>
    @if (subtitle(); as subtitle) {
      <pv-truncated-text [text]="subtitle" />
    }
    <ng-content select="[titleContent]" />
    <div class="facts">
      @if (dateText(); as text) {
        <p>
          <span class="material-icons" aria-hidden="true">event</span>
          {{ hideStartTime() ? ('AGENDA_SESSION_UNTIL' | translate: { end: text }) : text }}
        </p>
      }
      @if (locations()?.length && locations(); as locations) {
        <pv-location-chips [locations]="locations" />
      }
    </div>
  `,
  styles: `
    @use 'breakpoints';

    :host {
      display: flex;
      flex-direction: column;
      justify-content: center;
      gap: 2px;
      min-inline-size: 0;
      color: var(--pv-muted-text-color);
      overflow-wrap: anywhere;
    }

    h1 {
      color: var(--pv-default-text-color);
    }

    .facts {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--pv-space-4);
      font-size: var(--pv-font-small);

      @include breakpoints.below(md) {
        flex-direction: column;

        // The date isn't clickable, so the locations below can extend their tap area over the date.
        p + pv-location-chips {
          --pv-location-room-above: 20px;

          z-index: 0;
        }
      }
    }

    p {
      display: flex;
      align-items: center;
      gap: var(--pv-space-1);
      min-block-size: 24px;
    }

    .material-icons {
      font-size: 18px;
    }
  `,
})
export class SessionTitleComponent {
  readonly title = input.required<string>();
  readonly subtitle = input<string | null>();
  readonly startTime = input<string | null>();
  readonly endTime = input<string | null>();
  readonly hideStartTime = input(false);
  readonly hideEndTime = input(false);
  readonly locations = input<readonly Location[]>();

  protected readonly dateText = computed(() =>
    sessionDateText({
      start: this.startTime(),
      end: this.endTime(),
      hideStart: this.hideStartTime(),
      hideEnd: this.hideEndTime(),
    }),
  );
}
