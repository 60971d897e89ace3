import { afterNextRender, Component, computed, ElementRef, inject, Injector, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { observeSize } from '@core/device/browser/observe-size';
import { injectNow } from '@core/util/time/ticker.service';
import { preferredScrollBehavior } from '@shared/scrolling/scroll-behavior';
import { filter, take } from 'rxjs';
import type { MeetingTimeRange } from '../data/meeting.model';
import type { MeetingTimeSegment } from '../data/time-segments';
import { MeetingTimeSegmentComponent } from '../ui/time-segment/meeting-time-segment.component';
import { canBeBooked, rangeAfterTap, shouldDisableSegment } from './range-selection';

/** Selects a time range from a day's segments. */
@Component({
  selector: 'pv-meeting-range-picker',
  imports: [MeetingTimeSegmentComponent],
  template: `
    @for (segment of segments(); track segment.start) {
      <pv-meeting-time-segment
        [id]="segment.start"
        [segment]="segment"
        [disabled]="disabled()[$index] ?? false"
        [groupMeeting]="isGroupMeeting()"
        [available]="isGroupMeeting() ? undefined : available()[$index]"
        (toggled)="onSelectTime(segment)"
      />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(max(5.4rem, 30%), 1fr));
      align-content: start;
      gap: var(--pv-space-2);
      padding: var(--pv-space-4);
      overflow-y: auto;
      scroll-padding: var(--pv-space-2);
      overscroll-behavior: contain;
      outline-offset: -2px;
      scrollbar-width: thin;
    }
  `,
  // If all segments are disabled, the host is focusable, so that keyboard users can scroll it.
  host: { '[attr.tabindex]': 'disabled().includes(false) ? null : 0' },
})
export class MeetingRangePickerComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly now = injectNow(10_000);

  readonly segments = input.required<readonly MeetingTimeSegment[]>();
  readonly selectedDate = input.required<string>();
  readonly isGroupMeeting = input(false);
  /** Emits `undefined` if the user has deselected the only selected segment. */
  readonly selectTime = output<MeetingTimeRange | undefined>();

  private readonly day = computed(() => ({
    date: this.selectedDate(),
    now: this.now(),
    isGroupMeeting: this.isGroupMeeting(),
  }));
  protected readonly disabled = computed(() =>
    this.segments().map((segment) => shouldDisableSegment(segment, this.day())),
  );
  protected readonly available = computed(() => this.segments().map((segment) => canBeBooked(segment, this.day())));

  constructor() {
    // Scrolls to the first available time when Ionic shows the dialog. Before that, the dialog has no size.
    observeSize(this.host)
      .pipe(
        filter(({ contentRect }) => contentRect.height > 0),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        const first = this.host.children[this.disabled().indexOf(false)];
        if (first instanceof HTMLElement)
          this.host.scrollTo({ top: first.offsetTop - first.offsetHeight / 2, behavior: preferredScrollBehavior() });
      });
  }

  protected onSelectTime(segment: MeetingTimeSegment): void {
    this.selectTime.emit(rangeAfterTap(this.segments(), segment));
    // Keeps the segment visible. After the first tap, a bar with the selected time appears at the bottom, and might
    // hide it.
    const element = this.host.children[this.segments().indexOf(segment)];
    afterNextRender(() => element?.scrollIntoView({ block: 'nearest', behavior: preferredScrollBehavior() }), {
      injector: this.injector,
    });
  }
}
