import { Component, input } from '@angular/core';

/** An icon next to a column of fields or text. */
@Component({
  selector: 'pv-meeting-booking-row',
  template: `
    <span class="glyph"
      ><span class="material-icons" aria-hidden="true">{{ icon() }}</span></span
    >
    <div class="content">
      @if (heading()) {
        <h3>{{ heading() }}</h3>
      }
      <ng-content />
    </div>
  `,
  styles: `
    @use 'colours';

    :host {
      display: grid;
      grid-template-columns: 24px minmax(0, 1fr);
      gap: var(--pv-space-4);
      line-height: 1.5;
    }

    .glyph {
      display: flex;
      color: var(--pv-muted-text-color);
    }

    .content {
      display: flex;
      flex-direction: column;
      gap: var(--pv-space-3);
      overflow-wrap: anywhere;
    }

    h3 {
      color: colours.on-card(accent);
      line-height: inherit;
    }
  `,
})
export class MeetingBookingRowComponent {
  readonly icon = input<string>();
  /** Already translated. */
  readonly heading = input<string>();
}
