import { inject, Injectable } from '@angular/core';
import type { NotificationRecord } from '@core/alerts/alert.model';
import { injectAppName } from '@core/app-core/current-app-name';
import { MeetingConfigApiService } from '@core/global-settings/meeting-config-api.service';
import { wasAnnounced } from '@core/http/announced-errors';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { coalesceReloads } from '@core/realtime/coalesce-reloads';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  catchError,
  EMPTY,
  filter,
  groupBy,
  map,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  tap,
  throttleTime,
  type Observable,
} from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import {
  MeetingBookingActions as MeetingActions,
  MeetingBookingPageActions as PageActions,
  VISIT_ENDED,
} from './meeting-booking.actions';
import { meetingBookingFeature } from './meeting-booking.reducer';
import { END_OF_DAY } from './meeting-time';
import type { MeetingCategory } from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';

const PAGE_SIZE = 10;
const { Upcoming, Sent, Received } = MeetingCategoryEnum;

const LISTS_CHANGED_BY = new Map<string, MeetingCategory[]>([
  ['pvbookings_invite_sent', [Received]],
  ['pvbookings_invite_accepted', [Sent, Upcoming]],
  ['pvbookings_invite_declined', [Sent, Upcoming]],
  ['pvbookings_meeting_updated', [Upcoming, Received]],
  ['pvbookings_meeting_cancelled', [Upcoming]],
]);

/** What the page reads, and the one toast for whatever fails. */
@Injectable()
export class MeetingBookingEffects {
  private readonly actions$ = inject<Actions>(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(MeetingBookingApiService);
  private readonly configApi = inject(MeetingConfigApiService);
  private readonly toastService = inject(ToastService);
  private readonly appName = injectAppName();
  private readonly lists = inject(Store).selectSignal(meetingBookingFeature.selectMeetings);

  readonly loadMeetingBookingConfig$ = createEffect(() =>
    readLatest({
      on: [PageActions.loadMeetingBookingConfig],
      until: VISIT_ENDED,
      read: (_, app) =>
        this.configApi.getMeetingBookingConfig(app).pipe(
          map(({ meeting_start, meeting_end, ...rules }) => ({
            ...rules,
            meeting_start: meeting_start.slice(0, 5),
            meeting_end: meeting_end === '00:00:00' ? END_OF_DAY : meeting_end.slice(0, 5),
          })),
          map((config) => PageActions.loadMeetingBookingConfigSuccess({ config })),
        ),
      failure: (failure) => PageActions.httpError(failure),
      quiet: true,
    }),
  );

  readonly getAvailableTags$ = createEffect(() =>
    readLatest({
      on: [PageActions.getAvailableTags],
      until: VISIT_ENDED,
      read: (_, app) =>
        this.api.getAvailableTags(app).pipe(map((tags) => PageActions.getAvailableTagsSuccess({ tags }))),
      failure: (failure) => PageActions.httpError(failure),
      quiet: true,
    }),
  );

  readonly getLocations$ = createEffect(() =>
    readLatest({
      on: [PageActions.getLocations],
      until: VISIT_ENDED,
      read: (_, app) =>
        this.api.getAvailableLocations(app).pipe(map((locations) => PageActions.getLocationsSuccess({ locations }))),
      failure: () => PageActions.nullifyError(),
      quiet: true,
    }),
  );

  readonly getInitialMeetingList$ = createEffect(() =>
    this.duringVisit(
      this.actions$.pipe(
        ofType(MeetingActions.fetchMeetingList),
        groupBy(({ status }) => status),
        mergeMap(
          coalesceReloads(({ status }) =>
            this.api.getPaginatedMeetings(this.appName(), status, { limit: PAGE_SIZE, offset: 0 }).pipe(
              map((meetings) => MeetingActions.fetchMeetingListSuccess({ status, meetings })),
              catchError((error: unknown) => of(MeetingActions.fetchMeetingListFailure({ status, error }))),
            ),
          ),
        ),
      ),
    ),
  );

  readonly fetchMoreMeetings$ = createEffect(() =>
    this.duringVisit(
      this.actions$.pipe(
        ofType(MeetingActions.fetchMoreMeetings),
        exhaustMapBy(
          ({ status }) => status,
          ({ status }) => this.fetchNextPage(status),
        ),
      ),
    ),
  );

  readonly updateMeetingListOnNotification$ = createEffect(() =>
    this.duringVisit(
      this.ably.getEventStream<NotificationRecord>('notification_created').pipe(
        mergeMap(({ event_type }) => LISTS_CHANGED_BY.get(event_type) ?? []),
        map((status) => MeetingActions.fetchMeetingList({ status })),
      ),
    ),
  );

  readonly onGenericError$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(
          PageActions.httpError,
          PageActions.sendMeetingFailure,
          MeetingActions.fetchMeetingListFailure,
          MeetingActions.fetchMoreMeetingsFailure,
          MeetingActions.getMyAvailabilityFailure,
          MeetingActions.persistSavedAvailabilityFailure,
        ),
        filter(({ error }) => !wasAnnounced(error)),
        // Entering the page makes seven calls, and without a network they all fail together.
        throttleTime(1000),
        tap(() => this.toastService.error('MEETING_ERROR_GENERIC')),
      ),
    { dispatch: false },
  );

  private fetchNextPage(status: MeetingCategory): Observable<Action> {
    const { ids, total } = this.lists()[status];
    if (ids.length >= total) return EMPTY;
    // After a fresh first page this one would leave a gap.
    const replaced$ = this.actions$.pipe(
      ofType(MeetingActions.fetchMeetingListSuccess),
      filter((list) => list.status === status),
    );
    return this.api.getPaginatedMeetings(this.appName(), status, { limit: PAGE_SIZE, offset: ids.length }).pipe(
      map((meetings) => MeetingActions.fetchMoreMeetingsSuccess({ status, meetings })),
      catchError((error: unknown) => of(MeetingActions.fetchMoreMeetingsFailure({ status, error }))),
      takeUntil(replaced$),
    );
  }

  /** A write may end after the page was left, and the lists that it asks for must then stay empty. */
  private duringVisit(work$: Observable<Action>): Observable<Action> {
    return this.actions$.pipe(
      ofType(PageActions.loadMeetingBookingConfig),
      switchMap(() => work$.pipe(takeUntil(this.actions$.pipe(ofType(...VISIT_ENDED))))),
    );
  }
}
