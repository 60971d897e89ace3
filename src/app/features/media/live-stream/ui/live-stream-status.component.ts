import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-live-stream-status',
  imports: [TranslatePipe],
  template: `
    <span class="pv-visually-hidden">{{ 'AGENDA_ARIA_LABEL_LIVESTREAM_STATUS' | translate }}</span>
    @if (status() === 'active') {
      {{ 'AGENDA_SESSION_STATUS_ACTIVE' | translate }}
    } @else if (status() === 'idle') {
      {{ 'AGENDA_SESSION_STATUS_IDLE' | translate }}
    }
  `,
  styles: `
    @use 'colours';

    :host {
      position: relative;
      display: inline-flex;
      flex: none;
      align-items: center;
      gap: var(--pv-space-2);
      padding: var(--pv-space-1) var(--pv-space-3);
      border-radius: var(--pv-radius-round);
      background: color-mix(in srgb, var(--dot, var(--pv-mid-grey)) 16%, var(--pv-card-background));
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-strong);
      pointer-events: none;

      &::before {
        content: '';
        inline-size: 8px;
        block-size: 8px;
        border-radius: 50%;
        background: var(--dot, var(--pv-mid-grey));
      }
    }

    :host(.active) {
      --dot: #{colours.on-card(success)};
    }
  `,
  host: { '[class.active]': 'status() === "active"' },
})
export class LiveStreamStatusComponent {
  readonly status = input.required<string>();
}
