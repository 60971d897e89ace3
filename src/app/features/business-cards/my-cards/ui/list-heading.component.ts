import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A list's title and number of rows. The projected content is placed at the end of the line. */
@Component({
  selector: 'pv-card-list-heading',
  imports: [TranslatePipe],
  template: `
    <h2>
      {{ label() | translate }} <span class="count">{{ total() }}</span>
    </h2>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      min-block-size: 52px;
      border-block-end: 1px solid var(--pv-divider-color);
      color: var(--pv-muted-text-color);
    }

    h2 {
      display: flex;
      flex: 1 0 auto;
      align-items: center;
      gap: var(--pv-space-2);
      margin-inline-end: auto;
      color: var(--pv-default-text-color);
      font-size: var(--pv-font-body);
    }

    h2:not(:only-child) {
      max-inline-size: calc(100% - 128px);
    }

    .count {
      flex: none;
      min-inline-size: 22px;
      padding-inline: 6px;
      border-radius: var(--pv-radius-round);
      background: var(--pv-accent-color);
      color: var(--pv-text-on-accent-color);
      font-size: var(--pv-font-caption);
      line-height: 1.375rem;
      text-align: center;
    }
  `,
})
export class ListHeadingComponent {
  readonly label = input.required<string>();
  readonly total = input.required<number>();
}
