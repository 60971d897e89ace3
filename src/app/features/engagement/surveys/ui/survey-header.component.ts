import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-survey-header',
  imports: [TranslatePipe],
  template: `
    @let place = 'POLL_QUESTION_HEADER' | translate: { value: currentCount(), max: totalCount() };
    <p dir="auto">{{ place }}</p>
    <div
      class="track"
      role="progressbar"
      [attr.aria-label]="place"
      [attr.aria-valuenow]="currentCount()"
      [attr.aria-valuemax]="totalCount()"
    >
      <div class="progress" [style.inline-size.%]="(100 * currentCount()) / totalCount()"></div>
    </div>
  `,
  styles: `
    @use 'colours';

    :host {
      display: flex;
      align-items: center;
      gap: var(--pv-space-4);
      padding: var(--pv-space-3) clamp(var(--pv-space-4), 5%, var(--pv-space-8));
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-strong);
      font-variant-numeric: tabular-nums;
    }

    .track {
      flex: 1;
      border-radius: var(--pv-radius-round);
      background: var(--pv-selected-background);
    }

    .progress {
      block-size: 6px;
      border-radius: inherit;
      background: colours.on-card(primary);
      transition: inline-size var(--pv-motion-normal);
    }
  `,
  host: { class: 'pv-card' },
})
export class SurveyHeaderComponent {
  readonly currentCount = input.required<number>();
  readonly totalCount = input.required<number>();
}
