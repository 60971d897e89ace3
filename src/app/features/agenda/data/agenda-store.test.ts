import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { provideEffects } from '@ngrx/effects';
import { provideState, Store } from '@ngrx/store';
import { newSession } from '@testing/sessions';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AgendaModuleEffects } from './agenda-module.effects';
import { AgendaSharedEffects } from './agenda-shared.effects';
import { AgendaUrlEffects } from './agenda-url.effects';
import { AgendaModuleActions as Page } from './agenda.actions';
import { AgendaTabEnum, AgendaViewEnum } from './agenda.model';
import { agendaFeature } from './agenda.reducer';
import { AgendaModuleSelectors } from './agenda.selectors';

const may = (day: number, hour = 0) => new Date(2030, 4, day, hour);
const dayRequest = (day: number) => `start__gte=${may(day).toISOString()}`;
const ERROR_TOAST = 'TOAST_WARN_MESSAGE_DEFAULT';

const enterPage = (date?: number) =>
  Page.enterPage({ moduleId: 2, query: { filter: { filters: [], locations: [] }, filterOpen: false, date } });

/** Opens an agenda with sessions on the 1st, 3rd and 5th of May. */
function openAgenda(date?: number) {
  const store = setUpStore(
    provideState(agendaFeature),
    provideEffects(AgendaSharedEffects, AgendaModuleEffects, AgendaUrlEffects),
  );
  const respondWithModule = (...days: number[]) =>
    store.respond('/modules/2/agenda/', {
      utc_start_times: [may(5, 9), may(1, 23), may(3), may(1, 9), ...days.map((day) => may(day))].map((time) =>
        time.toISOString(),
      ),
    });
  store.dispatch(enterPage(date));
  respondWithModule();
  const loadPerson = (personal_agenda: number[]) => {
    const authenticatedPerson = { id: 1, personal_agenda } as AuthenticatedPerson;
    store.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
  };
  const wake = () => {
    TestBed.inject(MissedMessagesService).reportGap({ hiddenMs: 60_000 });
    vi.advanceTimersByTime(2500);
  };
  return {
    ...store,
    respondWithModule,
    loadPerson,
    wake,
    page: () => store.read(AgendaModuleSelectors.selectPageView),
  };
}

// Fakes the timers too, not only the date. Otherwise, a timer that outlives its test would see the real date, which is
// years before the fake date, and never stop.
beforeEach(() => {
  vi.useFakeTimers({ now: may(1, 12) });
  localStorage.clear();
});
afterEach(() => vi.useRealTimers());

describe('days', () => {
  it.each([
    ['the next day with sessions', 2, undefined, 3],
    ['the last day if all days are over', 6, undefined, 5],
    ['the day in the URL', 4, may(1), 1],
    ['the day in a URL from a time zone ten hours ahead', 1, may(2, 14), 3],
    ['the day in a URL from a time zone ten hours behind', 1, may(3, 10), 3],
    ['today if the day in the URL has no sessions', 3, may(2), 3],
  ])('the agenda opens on %s', (_, today, requested, expected) => {
    vi.setSystemTime(may(today, 12));
    expect(openAgenda(requested && +requested).page().currentDate).toBe(+may(expected));
  });

  it.each([
    ['today', 0, 2],
    ['a later day', 1, 2],
  ])('a page that was left open overnight on %s shows the new day in the morning', (_, steps, expected) => {
    const { respond, respondWithModule, dispatch, page, requests, wake } = openAgenda();
    if (steps) dispatch(Page.changeDate({ relativeChange: steps }));
    requests('start__gte');
    vi.setSystemTime(may(2, 8));
    wake();
    respondWithModule(2);
    respond(dayRequest(expected), [newSession(7)]);
    expect(page()).toMatchObject({ currentDate: +may(expected), sessions: [{ id: 7 }] });

    // If the user then selects yesterday, the next reload keeps that day.
    dispatch(Page.changeDate({ relativeChange: -1 }));
    requests('start__gte');
    const yesterday = page().currentDate;
    vi.advanceTimersByTime(60_000);
    wake();
    respondWithModule(2);
    requests('start__gte')[0]?.flush([]);
    expect(page().currentDate).toBe(yesterday);
  });

  it('a page shows the new day each morning, even if the user had selected another day', () => {
    const { respond, respondWithModule, dispatch, page, requests, wake } = openAgenda();
    dispatch(Page.changeDate({ relativeChange: 1 }));
    requests('start__gte');
    for (const [today, expected] of [
      [3, 3],
      [4, 5],
    ] as const) {
      vi.setSystemTime(may(today, 8));
      wake();
      respondWithModule();
      respond(dayRequest(expected), []);
      expect(page().currentDate).toBe(+may(expected));
    }
  });

  it('the page fails and drops its sessions if the module no longer exists', () => {
    const { respond, page, respondWithError, wake } = openAgenda();
    respond(dayRequest(1), [newSession(1)]);
    vi.advanceTimersByTime(60_000);
    wake();
    respondWithError('/modules/2/agenda/', 404);
    expect(page()).toMatchObject({ status: 'failed', module: undefined, sessions: [] });
  });

  it('a day is fetched only once, unless the request failed', () => {
    const { dispatch, respond, respondWithError, requests, page, toasts } = openAgenda();
    const step = (relativeChange: number) => dispatch(Page.changeDate({ relativeChange }));
    [-1, 1, -1].forEach(step);
    respond(dayRequest(1), [newSession(2, { start: may(1, 23).toISOString() }), newSession(1)]);
    expect(page().sessions.map(({ id }) => id)).toEqual([1, 2]);

    step(1);
    respondWithError(dayRequest(3));
    expect([page().sessionsStatus, ...toasts()]).toEqual(['failed', ERROR_TOAST]);

    [-1, 1].forEach(step);
    expect(page().sessionsStatus).toBe('loading');
    expect(requests('start__gte')).toHaveLength(1);
  });

  it('the likely day is fetched in parallel with the module, and another day only if the days have changed', () => {
    const { respond, respondWithModule, dispatch, page, requests } = openAgenda();
    vi.setSystemTime(may(2, 8));
    dispatch(enterPage());
    respond(dayRequest(3), [newSession(3)]);
    respondWithModule(2);
    respond(dayRequest(2), [newSession(2)]);
    expect(page()).toMatchObject({ currentDate: +may(2), sessions: [{ id: 2 }] });

    dispatch(enterPage());
    respond(dayRequest(2), [newSession(2)]);
    respondWithModule(2);
    expect(requests('start__gte')).toEqual([]);
    expect(page()).toMatchObject({ currentDate: +may(2), sessions: [{ id: 2 }] });
  });

  it('the likely day is fetched again if the module loads only after a failure', () => {
    const { respond, respondWithModule, dispatch, page, respondWithError } = openAgenda();
    dispatch(enterPage());
    respond(dayRequest(1), [newSession(1)]);
    respondWithError('/modules/2/agenda/');
    vi.advanceTimersByTime(6000);
    respondWithModule();
    respond(dayRequest(1), [newSession(2)]);
    expect(page()).toMatchObject({ sessions: [{ id: 2 }] });
  });

  it('closing the page cancels its requests', () => {
    const { dispatch, requests } = openAgenda();
    dispatch(Page.submitSearch({ searchTerm: 'tram' }));
    dispatch(Page.sessionExpanded({ sessionId: 1 }));
    dispatch(Page.leavePage());
    expect(requests('/sessions/')).toEqual([]);
  });
});

it('the page returns to the list if the organiser disables the calendar', () => {
  const { respond, respondWithModule, dispatch, page, requests, wake } = openAgenda();
  requests('start__gte');
  dispatch(Page.changeView({ newView: AgendaViewEnum.Calendar }));
  vi.advanceTimersByTime(60_000);
  wake();
  respondWithModule();
  respond(dayRequest(1), []);
  expect(page().view).toBe(AgendaViewEnum.List);
});

describe('the URL', () => {
  it.each([10, 30, 50, 70, 90])('isn’t rewritten if the user opens another page %i ms after a change', (stayMs) => {
    const { dispatch } = openAgenda();
    const rewrite = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    vi.advanceTimersByTime(200);
    expect(rewrite).toHaveBeenCalledOnce();

    rewrite.mockClear();
    dispatch(Page.changeTab({ newTab: AgendaTabEnum.MySchedule }));
    vi.advanceTimersByTime(stayMs);
    const rewriteCount = rewrite.mock.calls.length;
    dispatch(Page.leavePage());
    vi.advanceTimersByTime(200);
    expect(rewrite).toHaveBeenCalledTimes(rewriteCount);
  });
});

describe('search', () => {
  it('encodes its term, and its results show their details and places', () => {
    const { dispatch, respond, loadPerson, page } = openAgenda();
    loadPerson([]);
    dispatch(Page.submitSearch({ searchTerm: 'Q&A #1+%' }));
    respond('search=Q%26A%20%231%2B%25', [newSession(8, { start: may(3, 9).toISOString() }), newSession(7)]);

    for (const sessionId of [7, 8, 7]) dispatch(Page.sessionExpanded({ sessionId }));
    for (const id of [7, 8]) respond(`/${id}/?expand=speakers,documents&fields=id,speakers,documents`, { id });
    dispatch(Page.toggleAttendingSession({ sessionId: 8 }));
    respond('/8/subscribe/', { id: 8, capacity: 50, remaining_places: 9 });

    expect(page().dateSeparations).toMatchObject([
      { date: +may(1), sessions: [{ expanded: { id: 7 } }] },
      { date: +may(3), sessions: [{ slim: { remaining_places: 9 }, expanded: { id: 8 } }] },
    ]);
  });
});

describe('the schedule', () => {
  it('adds and removes sessions in parallel, and sends one request for a double tap', () => {
    const { dispatch, respond, respondWithError, loadPerson, page, toasts } = openAgenda();
    loadPerson([2, 3]);
    for (const sessionId of [1, 1, 2, 3]) dispatch(Page.toggleAttendingSession({ sessionId }));
    respond('/2/unsubscribe/', { id: 2 });
    respondWithError('/3/unsubscribe/');
    respond('/1/subscribe/', { id: 1 });

    expect(page()).toMatchObject({ personalAgenda: [3, 1], togglingSessionsInProgress: [] });
    expect(toasts().toSorted()).toEqual(['AGENDA_TOAST_ADDED', 'AGENDA_TOAST_REMOVED', ERROR_TOAST]);
  });

  it('keeps an added session when the person’s record reloads, the page closes or the profile changes', () => {
    const { dispatch, respond, loadPerson, page } = openAgenda();
    loadPerson([]);
    for (const sessionId of [1, 2]) dispatch(Page.toggleAttendingSession({ sessionId }));
    loadPerson([1]);
    dispatch(Page.leavePage());
    for (const id of [1, 2]) respond(`/${id}/subscribe/`, { id });
    dispatch(AuthenticationActions.patchAuthenticatedPerson({ patch: { job_title: 'Mayor' } }));
    expect(page().personalAgenda).toEqual([1, 2]);
  });

  it.each([
    ['becomes visible again', () => TestBed.inject(MissedMessagesService).reportGap({ hiddenMs: 5000 })],
    ['opens, once for several in a row', () => [1, 2].forEach(() => TestBed.inject(Store).dispatch(enterPage()))],
  ])('gets the changes of another device when a page %s, and keeps sessions added meanwhile', (_, returnToPage) => {
    const { dispatch, respond, loadPerson, page, requests } = openAgenda();
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/demo/modules/2/agenda/list');
    loadPerson([1]);
    vi.advanceTimersByTime(5000);
    returnToPage();
    vi.advanceTimersByTime(2500);

    dispatch(Page.toggleAttendingSession({ sessionId: 2 }));
    respond('/2/subscribe/', { id: 2 });
    respond('/edit-profile/', { personal_agenda: [3] });
    expect(page().personalAgenda).toEqual([1, 2]);
    respond('/edit-profile/', { personal_agenda: [3, 2] });
    expect(page().personalAgenda).toEqual([3, 2]);
    vi.advanceTimersByTime(5000);
    expect(requests('/edit-profile/')).toEqual([]);
  });

  it('reloads the day that is visible after the phone wakes, and other days when they open', () => {
    const { dispatch, respond, respondWithModule, page, requests, wake } = openAgenda();
    const step = (relativeChange: number) => dispatch(Page.changeDate({ relativeChange }));
    respond(dayRequest(1), [newSession(1)]);
    step(1);
    respond(dayRequest(3), [newSession(3)]);
    vi.advanceTimersByTime(60_000);
    wake();
    respondWithModule();

    step(-1);
    respond(dayRequest(3), [newSession(3)]);
    respond(dayRequest(1), [newSession(1, { title: 'Moved' })]);
    expect(page()).toMatchObject({ sessionsStatus: 'loaded', sessions: [{ title: 'Moved' }] });
    step(1);
    expect(requests(dayRequest(3))).toHaveLength(1);
  });
});
