import { inject, Injectable } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import type { NotificationRecord } from '@core/api/models/alert.model';
import { GlobalSettingsActions } from '@core/app/global-settings/global-settings.actions';
import { readEach, readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { stagger } from '@core/util/streams/stagger';
import { TickerService } from '@core/util/time/ticker.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { distinctUntilChanged, EMPTY, filter, map, merge, of, switchMap, takeUntil, tap, type Observable } from 'rxjs';
import { MeetingBookingApiService } from './meeting-booking-api.service';
import {
  MeetingBookingActions as MeetingActions,
  MeetingBookingPageActions as PageActions,
} from './meeting-booking.actions';
import { meetingBookingFeature } from './meeting-booking.reducer';
import { MeetingNotesService } from './meeting-notes.service';
import { MeetingWriteQueue } from './meeting-write-queue.service';
import type { MeetingCategory } from './meeting.model';
import { MeetingCategoryEnum } from './meeting.wire';
import { sortMeetings } from './sort-meetings';

const PAGE_SIZE = 10;

/** For each list, the types of notification after which it is reloaded. */
const RELOAD_EVENT_TYPES: Record<MeetingCategory, string[]> = {
  [MeetingCategoryEnum.Sent]: ['pvbookings_invite_accepted', 'pvbookings_invite_declined'],
  [MeetingCategoryEnum.Completed]: [],
  [MeetingCategoryEnum.Upcoming]: [
    'pvbookings_invite_accepted',
    'pvbookings_invite_declined',
    'pvbookings_meeting_updated',
    'pvbookings_meeting_cancelled',
  ],
  [MeetingCategoryEnum.Received]: [
    'pvbookings_invite_sent',
    'pvbookings_meeting_updated',
    'pvbookings_meeting_cancelled',
  ],
};

const TIME_DEPENDENT_LISTS: MeetingCategory[] = [MeetingCategoryEnum.Upcoming, MeetingCategoryEnum.Completed];

/** Loads the data of the meetings page, and reports failures. */
@Injectable()
export class MeetingBookingEffects {
  private readonly actions$ = inject<Actions>(Actions);
  private readonly ably = inject(AblyMessagingService);
  private readonly api = inject(MeetingBookingApiService);
  private readonly notes = inject(MeetingNotesService);
  private readonly ticker = inject(TickerService);
  private readonly toastService = inject(ToastService);
  private readonly writes = inject(MeetingWriteQueue);
  private readonly store = inject(Store);
  private readonly lists = this.store.selectSignal(meetingBookingFeature.selectMeetings);

  /**
   * Emits when an upcoming meeting ends, according to this device's clock. The clock may be wrong, so the app then
   * reloads the lists from the server, instead of moving the meeting to the completed meetings itself.
   */
  private readonly meetingEnded$ = this.store.select(meetingBookingFeature.selectMeetings).pipe(
    map((lists) =>
      Object.values(lists[MeetingCategoryEnum.Upcoming].entities).map((meeting) => Date.parse(meeting?.end ?? '')),
    ),
    map((ends) => Math.min(...ends.filter((end) => end > Date.now()))),
    distinctUntilChanged(),
    switchMap((end) => this.ticker.whenDue(end)),
    // Staggers the reloads. Most meetings end on the hour or the half-hour, so all clients would reload simultaneously.
    stagger(),
  );

  readonly loadMeetingBookingConfig$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PageActions.loadMeetingBookingConfig),
      switchMap(() =>
        merge(
          this.actions$.pipe(
            ofType(GlobalSettingsActions.fetchMeetingConfigFailure),
            map(({ error }) => PageActions.httpError({ error })),
            takeUntil(this.actions$.pipe(ofType(PageActions.leavePage))),
          ),
          of(GlobalSettingsActions.fetchMeetingConfig()),
        ),
      ),
    ),
  );

  readonly getAvailableTags$ = createEffect(() =>
    readLatest({
      on: [PageActions.getAvailableTags],
      until: [PageActions.leavePage],
      read: (_, app) =>
        this.api.getAvailableTags(app).pipe(map((tags) => PageActions.getAvailableTagsSuccess({ tags }))),
      failure: (failure) => PageActions.httpError(failure),
      suppressErrorToast: true,
    }),
  );

  readonly getLocations$ = createEffect(() =>
    readLatest({
      on: [PageActions.getLocations],
      until: [PageActions.leavePage],
      read: (_, app) =>
        this.api.getAvailableLocations(app).pipe(map((locations) => PageActions.getLocationsSuccess({ locations }))),
      failure: () => PageActions.nullifyError(),
      suppressErrorToast: true,
    }),
  );

  readonly followLists$ = createEffect(() =>
    merge(...Object.values(MeetingCategoryEnum).map((status) => this.trackList(status))),
  );

  readonly fetchMoreMeetings$ = createEffect(() =>
    readEach({
      on: [MeetingActions.fetchMoreMeetings],
      key: ({ status }) => status,
      until: [PageActions.leavePage],
      read: ({ status }, app) => {
        const { ids, total } = this.lists()[status];
        if (ids.length >= total) return EMPTY;
        // Cancels this request for a page if the whole list is reloaded in the meantime. The reload may change the
        // list's length, and the requested page might then repeat or skip meetings.
        const replaced$ = this.actions$.pipe(
          ofType(MeetingActions.fetchMeetingListSuccess),
          filter((list) => list.status === status),
        );
        return this.api.getPaginatedMeetings(app, status, { limit: PAGE_SIZE, offset: ids.length }).pipe(
          tap(({ results }) => this.notes.rebaseDrafts(results)),
          map((meetings) => MeetingActions.fetchMoreMeetingsSuccess({ status, meetings })),
          takeUntil(replaced$),
        );
      },
      failure: ({ error }, { status }) => MeetingActions.fetchMoreMeetingsFailure({ status, error }),
      suppressErrorToast: true,
    }),
  );

  /**
   * Shows the same message for all failures, because several requests may fail together, and equal toasts are shown
   * only once.
   */
  readonly onGenericError$ = createSideEffect(
    [
      PageActions.httpError,
      PageActions.sendMeetingFailure,
      MeetingActions.fetchMeetingListFailure,
      MeetingActions.fetchMoreMeetingsFailure,
      MeetingActions.getMyAvailabilityFailure,
      MeetingActions.persistSavedAvailabilityFailure,
    ],
    ({ error }) => this.toastService.errorUnlessShown(error, 'MEETING_ERROR_GENERIC'),
  );

  readonly onAnswerOrCancelFailure$ = createSideEffect([MeetingActions.answerOrCancelFailure], ({ error }) =>
    this.toastService.errorUnlessShown(
      error,
      hasStatus(error, 404) ? 'MEETING_NOTIFICATION_CANCELLED_TITLE' : 'MEETING_ERROR_GENERIC',
    ),
  );

  private trackList(status: MeetingCategory) {
    return readLive({
      on: [PageActions.loadMeetingBookingConfig],
      until: [PageActions.leavePage],
      changes: () =>
        merge(
          this.actions$.pipe(
            ofType(MeetingActions.fetchMeetingList),
            filter((action) => action.status === status),
          ),
          this.actions$.pipe(
            ofType(MeetingActions.answerOrCancelFailure),
            filter(({ lists }) => lists.includes(status)),
          ),
          TIME_DEPENDENT_LISTS.includes(status) ? this.meetingEnded$ : EMPTY,
          this.ably
            .getPrivateEventStream<NotificationRecord>('notification_created')
            .pipe(filter(({ event_type }) => RELOAD_EVENT_TYPES[status].includes(event_type))),
        ),
      read: (_, app) => this.loadList(status, app),
      // If `changes` is empty, and the list was loaded only seconds ago, the only reason to reload it is that a
      // notification may have been missed. Skips the reload for a list that no notification changes.
      reload: (_, app, changes, isJustRead) =>
        isJustRead && changes.length === 0 && RELOAD_EVENT_TYPES[status].length === 0
          ? EMPTY
          : this.loadList(status, app),
      failure: ({ error }) => MeetingActions.fetchMeetingListFailure({ status, error }),
      suppressErrorToast: true,
    });
  }

  /**
   * Loads at least as many meetings as the app has already loaded, so that the user keeps their scroll position.
   * Repeats this if the app has loaded more in the meantime. If the server's order differs from the app's, loads the
   * whole list, because the first meeting may be on any page.
   */
  private loadList(status: MeetingCategory, app: string, atLeast = PAGE_SIZE): Observable<Action> {
    const countToLoad = () => Math.max(atLeast, this.lists()[status].ids.length);
    const limit = countToLoad();
    return this.writes.readUpToDate(this.api.getPaginatedMeetings(app, status, { limit, offset: 0 })).pipe(
      tap(({ results }) => this.notes.rebaseDrafts(results)),
      switchMap((meetings) => {
        const { results, count } = meetings;
        const isInOrder = sortMeetings(status, results).every((meeting, index) => meeting === results[index]);
        const newLimit = isInOrder ? countToLoad() : Math.max(countToLoad(), count);
        return newLimit > limit
          ? this.loadList(status, app, newLimit)
          : of(MeetingActions.fetchMeetingListSuccess({ status, meetings }));
      }),
    );
  }
}
