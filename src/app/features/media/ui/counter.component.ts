import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A small icon with a count, such as a video's number of views. */
@Component({
  selector: 'pv-counter',
  imports: [TranslatePipe],
  template: `
    <span class="material-icons" aria-hidden="true">{{ icon() }}</span>
    <span class="pv-visually-hidden">{{ name() | translate }}</span>
    {{ count() }}
  `,
  styles: `
    :host {
      position: relative;
      display: inline-flex;
      align-items: center;
      gap: var(--pv-space-1);
      font-size: var(--pv-font-small);
      font-variant-numeric: tabular-nums;
      pointer-events: none;
    }

    .material-icons {
      font-size: 18px;
    }
  `,
})
export class CounterComponent {
  /** The accessible name of the count, as a translation key. */
  readonly name = input.required<string>();
  readonly icon = input.required<string>();
  readonly count = input.required<number>();
}
