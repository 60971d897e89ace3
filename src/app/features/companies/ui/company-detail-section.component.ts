import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-company-detail-section',
  imports: [TranslatePipe],
  template: `
    @if (header(); as header) {
      <h2>{{ header | translate }}</h2>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      margin-inline: var(--pv-space-4);
      padding-block: var(--pv-space-4);
    }

    :host(:not(:last-child)) {
      border-block-end: 1px solid var(--pv-divider-color);
    }

    h2 {
      margin-block-end: var(--pv-space-3);
    }
  `,
})
export class CompanyDetailSectionComponent {
  /** A translation key or plain text. */
  readonly header = input<string>();
}
