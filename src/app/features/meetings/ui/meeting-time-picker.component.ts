import { Component, input, output } from '@angular/core';
import { withAvailability, type MeetingTimeSegment } from '../data/time-segments';
import { MeetingTimeSegmentComponent } from './time-segment/meeting-time-segment.component';

/** A day's segments. A tap on a segment toggles whether the user is available. */
@Component({
  selector: 'pv-meeting-time-picker',
  imports: [MeetingTimeSegmentComponent],
  template: `
    @for (segment of segments(); track segment.start) {
      <pv-meeting-time-segment
        [id]="segment.start"
        [segment]="segment"
        [disabled]="segment.state === 'busy'"
        (toggled)="onSelectTime(segment)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(max(5.4rem, 30%), 1fr));
      gap: var(--pv-space-2);
    }
  `,
})
export class MeetingTimePickerComponent {
  readonly segments = input.required<MeetingTimeSegment[]>();
  /** The tapped segment, in its new state. */
  readonly selectSegment = output<MeetingTimeSegment[]>();

  protected onSelectTime(tapped: MeetingTimeSegment): void {
    this.selectSegment.emit(withAvailability([tapped], ({ state }) => state !== 'selected'));
  }
}
