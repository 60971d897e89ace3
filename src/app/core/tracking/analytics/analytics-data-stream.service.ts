import { Service } from '@angular/core';
import { BehaviorSubject, filter } from 'rxjs';
import type { AnalyticsEventRecord, PageViewRecord } from './analytics.model';

/**
 * Passes analytics records to the trackers. A tracker that starts late gets the latest record of each kind immediately.
 */
@Service()
export class AnalyticsDataStream {
  private readonly events = new BehaviorSubject<AnalyticsEventRecord | undefined>(undefined);
  private readonly pageViews = new BehaviorSubject<PageViewRecord | undefined>(undefined);

  readonly event$ = this.events.pipe(filter(Boolean));
  readonly pageView$ = this.pageViews.pipe(filter(Boolean));

  sendEvent(record: AnalyticsEventRecord): void {
    this.events.next(record);
  }

  /**
   * Call without a record while a navigation is pending, so that a tracker that starts during the navigation doesn't
   * report the previous page.
   */
  sendPageView(record?: PageViewRecord): void {
    this.pageViews.next(record);
  }

  /** Clears the latest records, so that the next event's trackers don't get them. */
  forget(): void {
    this.events.next(undefined);
    this.pageViews.next(undefined);
  }
}
