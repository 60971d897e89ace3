import { Component, input } from '@angular/core';

@Component({
  selector: 'pv-info-message',
  template: `
    <span class="material-icons-outlined" aria-hidden="true">{{ icon() }}</span>
    <p><ng-content /></p>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--pv-space-2);
      padding: var(--pv-space-2) var(--pv-space-3);
      border-radius: var(--pv-radius-small);
      background: color-mix(in srgb, var(--tone) 12%, var(--pv-card-background));
      font-size: var(--pv-font-small);
    }

    span {
      color: var(--tone);
      font-size: 20px;
    }
  `,
  host: { '[style.--tone]': '"var(--pv-" + type() + "-on-card, var(--pv-" + type() + "-color))"' },
})
export class InfoMessageComponent {
  readonly type = input<'info' | 'success' | 'warn'>('info');
  readonly icon = input('info');
}
