import { Component, input } from '@angular/core';

@Component({
  selector: 'pv-circular-progress',
  // With this radius, the circumference is 100 units, so `progress` is also the length of the bar.
  template: `
    <svg viewBox="-1 -1 34 34" aria-hidden="true">
      <circle cx="16" cy="16" r="15.9155" />
      <circle class="bar" cx="16" cy="16" r="15.9155" [style.stroke-dashoffset]="100 - progress()" />
    </svg>
    <span>{{ progress() }}%</span>
  `,
  styleUrl: './circular-progress.component.scss',
})
export class CircularProgressComponent {
  readonly progress = input.required<number>();
}
