import { Service } from '@angular/core';
import { BehaviorSubject, filter } from 'rxjs';
import type { AnalyticsEventRecord, PageViewRecord } from './analytics.model';

/** What the trackers read. One that starts late gets the latest record of each kind at once. */
@Service()
export class AnalyticsDataStream {
  private readonly events = new BehaviorSubject<AnalyticsEventRecord | undefined>(undefined);
  private readonly pageViews = new BehaviorSubject<PageViewRecord | undefined>(undefined);

  readonly event$ = this.events.pipe(filter(Boolean));
  readonly pageView$ = this.pageViews.pipe(filter(Boolean));

  sendEvent(record: AnalyticsEventRecord): void {
    this.events.next(record);
  }

  /** Nothing while a page gives way to the next: a tracker that starts then is told of that one. */
  sendPageView(record?: PageViewRecord): void {
    this.pageViews.next(record);
  }

  /** Keeps one organiser's records from the trackers of the next. */
  forget(): void {
    this.events.next(undefined);
    this.pageViews.next(undefined);
  }
}
