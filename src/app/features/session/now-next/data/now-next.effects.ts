import { inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { injectText } from '@core/app/i18n/text';
import { TranslatedLiveAnnouncerService } from '@core/app/i18n/translated-live-announcer.service';
import { readLatest } from '@core/data/loading/read-latest';
import { isFieldFocused } from '@core/interaction/is-keyboard-in-use';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { stagger } from '@core/util/streams/stagger';
import { TickerService } from '@core/util/time/ticker.service';
import { goToSession } from '@features/agenda/data/agenda-navigation';
import { NowNextItemTypeEnum, type ScheduledItem } from '@features/agenda/personal-agenda/data/scheduled-item.model';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import {
  combineLatest,
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  merge,
  switchMap,
  take,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { AgendaSessionFacadeService } from '../../data/agenda-session-facade.service';
import { AgendaApiActions, AgendaSessionActions } from '../../data/agenda-session.actions';
import { NowNextApiService } from './now-next-api.service';
import { getNextItems } from './now-next-rules';

const OPEN_BEFORE_END_MS = 30_000;
/** The dialog may still open for this long after the session's end, because the phone may have been asleep. */
const OPEN_AFTER_END_MS = 15 * 60_000;
const DAY_MS = 86_400_000;

/** Shows a dialog with the next sessions and meetings, shortly before the open session ends. */
@Injectable()
export class NowNextEffects {
  private readonly actions$ = inject(Actions);
  private readonly announcer = inject(TranslatedLiveAnnouncerService);
  private readonly api = inject(NowNextApiService);
  private readonly facade = inject(AgendaSessionFacadeService);
  private readonly overlays = inject(OverlayService);
  private readonly ticker = inject(TickerService);
  private readonly text = injectText();
  private readonly pageLeft$ = this.actions$.pipe(ofType(AgendaSessionActions.leavePage));
  /**
   * Emits if the session's end is postponed, so that the dialog closes. Also emits on subscription if the end was
   * postponed while the next sessions were being fetched.
   */
  private readonly sessionExtended$ = this.facade
    .getSessionSession()
    .pipe(filter((session) => !!session && Date.now() < Date.parse(session.end) - OPEN_BEFORE_END_MS));
  /**
   * Emits when no navigation is pending. The dialog waits for this, because during a navigation, another dialog may ask
   * whether to leave a call.
   */
  private readonly navigationEnded$ = toObservable(inject(Router).currentNavigation).pipe(
    filter((navigation) => !navigation),
    take(1),
  );
  /** The sessions for which the dialog was shown already, identified by id and end time. */
  private readonly offeredSessions = new Set<string>();

  readonly scheduleNowNextDialog$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaApiActions.fetchSessionPageSuccess),
      filter(({ module }) => module.show_whats_next_prompt),
      switchMap(() =>
        this.facade.getSessionSession().pipe(
          filterNotNull(),
          distinctUntilChanged((before, now) => before.end === now.end),
          switchMap(({ id, end }) => {
            const due = Date.parse(end) - OPEN_BEFORE_END_MS;
            const wait = due - Date.now();
            const ending = `${id} ${end}`;
            if (this.offeredSessions.has(ending) || !(wait > -OPEN_BEFORE_END_MS && wait < DAY_MS)) return EMPTY;
            return this.ticker.whenDue(due).pipe(
              stagger(),
              tap(() => this.offeredSessions.add(ending)),
            );
          }),
          takeUntil(this.pageLeft$),
        ),
      ),
      map(() => AgendaSessionActions.fetchNowNext()),
    ),
  );

  readonly fetchNowNext$ = createEffect(() =>
    readLatest({
      on: [AgendaSessionActions.fetchNowNext],
      until: [AgendaSessionActions.leavePage],
      read: (_, appName) =>
        combineLatest([
          this.facade.getSessionModule().pipe(filterNotNull()),
          this.facade.getSessionSession().pipe(filterNotNull()),
        ]).pipe(
          take(1),
          // Checks the time before each attempt, because a phone may wake up hours after the session's end.
          filter(([, { end }]) => Date.now() < Date.parse(end) + OPEN_AFTER_END_MS),
          switchMap(([{ module }, { end }]) => this.api.getNowNext(appName, module, end)),
          map((response) => AgendaApiActions.fetchNowNextSuccess({ response })),
        ),
      failure: AgendaApiActions.fetchNowNextFailure,
      suppressErrorToast: true,
    }),
  );

  readonly nowNextSuccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaApiActions.fetchNowNextSuccess),
      map(({ response }) => getNextItems(response, Date.now())),
      filter((nextItems) => nextItems.length > 0),
      switchMap((nextItems) =>
        this.navigationEnded$.pipe(
          switchMap(() => this.display(nextItems)),
          takeUntil(merge(this.pageLeft$, this.sessionExtended$)),
        ),
      ),
      filterNotNull(),
      map(({ type, session }) =>
        type !== NowNextItemTypeEnum.Meeting && session
          ? goToSession(session.agenda, session.id)
          : NavigationActions.goToAppUserPage({ urlSegments: [USER_ROUTE_PATHS.meetings] }),
      ),
    ),
  );

  /** Emits the selected item, or `undefined` if the user closes the dialog. */
  private display(nextItems: ScheduledItem[]): Observable<ScheduledItem | undefined> {
    const titles = nextItems.map(({ title, session }) => session?.title ?? title);
    // A single item opens automatically, so screen readers announce its title immediately.
    const label = [this.text('NOW_NEXT_TITLE'), ...(titles.length === 1 ? titles : [])].join(' ');
    // The dialog opens automatically, so it doesn't take the focus from a text field, or from the player in full
    // screen. Screen readers announce it instead.
    const leavesFocus = isFieldFocused() || !!document.fullscreenElement;
    if (leavesFocus) this.announcer.announce(label, {});
    return this.overlays.openPopover({
      component: () => import('../ui/now-next-dialog.component').then((m) => m.NowNextDialogComponent),
      inputs: { nextItems },
      label,
      cssClass: 'now-next-popover',
      animated: false,
      keyboardClose: !leavesFocus,
      // Lets the user focus a text field while the dialog opens. Otherwise, the first typed space would press the
      // dialog's button.
      focusTrap: false,
      // With Ionic's default of -1, Safari's Tab key skips the dialog's content.
      htmlAttributes: { 'aria-modal': 'false', tabindex: '0' },
    });
  }
}
