import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { MeetingTimeSegment } from '../../data/time-segments';

/** A selectable time in a time picker. The picker decides what a tap changes. */
@Component({
  selector: 'pv-meeting-time-segment',
  imports: [TranslatePipe],
  template: `
    @let groupState = segment().groupState;
    <button
      type="button"
      class="meeting-time-segment"
      [class.meeting-time-segment--available]="groupState === 'available'"
      [class.meeting-time-segment--unavailable]="groupState === 'unavailable'"
      [attr.aria-pressed]="segment().state === 'selected'"
      [disabled]="disabled()"
      (click)="toggled.emit()"
    >
      @if (icon(); as icon) {
        <span class="material-icons state" aria-hidden="true">{{ icon }}</span>
      }
      <span dir="ltr">{{ segment().label }}</span>
      @if (groupState) {
        <span class="material-icons group" aria-hidden="true">{{
          groupState === 'available' ? 'check_circle' : 'cancel'
        }}</span>
      }
      @if (isFree() !== undefined) {
        <span class="pv-visually-hidden">{{
          (isFree() ? 'MEETINGS_AVAILABILITY_SELECTED' : 'MEETINGS_AVAILABILITY_AVAILABLE') | translate
        }}</span>
      }
    </button>
  `,
  styleUrl: './meeting-time-segment.component.scss',
})
export class MeetingTimeSegmentComponent {
  readonly segment = input.required<MeetingTimeSegment>();
  readonly disabled = input(false);
  /** Set for a group meeting. A group can be invited for a time when some of its people are busy. */
  readonly groupMeeting = input(false);
  /**
   * Whether a single invitee is available at this time. `disabled` can't be used for this, because free times may also
   * be disabled after the user has selected a time.
   */
  readonly available = input<boolean>();
  readonly toggled = output();

  protected readonly isFree = computed(() => {
    const { groupState } = this.segment();
    return groupState ? groupState === 'available' : this.available();
  });

  protected readonly icon = computed(() => {
    const { state } = this.segment();
    if (state === 'selected') return 'event_available';
    return state === 'busy' && !this.groupMeeting() ? 'event_busy' : undefined;
  });
}
