import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { MissedMessagesService } from '@core/realtime/missed-messages.service';
import { provideEffects } from '@ngrx/effects';
import { provideState, Store } from '@ngrx/store';
import { sessionWith } from '@testing/sessions';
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

/** An agenda on the 1st, 3rd and 5th of May. */
function openAgenda(date?: number) {
  const store = setUpStore(
    provideState(agendaFeature),
    provideEffects(AgendaSharedEffects, AgendaModuleEffects, AgendaUrlEffects),
  );
  const answerModule = (...days: number[]) =>
    store.answer('/modules/2/agenda/', {
      utc_start_times: [may(5, 9), may(1, 23), may(3), may(1, 9), ...days.map((day) => may(day))].map((time) =>
        time.toISOString(),
      ),
    });
  store.dispatch(enterPage(date));
  answerModule();
  const loadPerson = (personal_agenda: number[]) => {
    const authenticatedPerson = { id: 1, personal_agenda } as AuthenticatedPerson;
    store.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
  };
  const wake = () => {
    TestBed.inject(MissedMessagesService).notice({ hiddenMs: 60_000 });
    vi.advanceTimersByTime(2500);
  };
  return { ...store, answerModule, loadPerson, wake, page: () => store.read(AgendaModuleSelectors.selectPageView) };
}

// Not the date alone: a real timer that a test leaves behind would find itself years too early, and never rest.
beforeEach(() => {
  vi.useFakeTimers({ now: may(1, 12) });
  localStorage.clear();
});
afterEach(() => vi.useRealTimers());

describe('days', () => {
  it.each([
    ['the next day with sessions', 2, undefined, 3],
    ['the last day once all are over', 6, undefined, 5],
    ['the day in the address', 4, may(1), 1],
    ['the day in an address from a zone ten hours ahead', 1, may(2, 14), 3],
    ['the day in an address from a zone ten hours behind', 1, may(3, 10), 3],
    ['today when the address names no day of the agenda', 3, may(2), 3],
  ])('opens on %s', (_, today, named, expected) => {
    vi.setSystemTime(may(today, 12));
    expect(openAgenda(named && +named).page().currentDate).toBe(+may(expected));
  });

  it.each([
    ['goes on to the new day, which nobody had planned', 0, 2],
    ['goes on from a day to come, too', 1, 2],
  ])('that were left overnight: the page %s', (_, steps, expected) => {
    const { answer, answerModule, dispatch, page, requests, wake } = openAgenda();
    if (steps) dispatch(Page.changeDate({ relativeChange: steps }));
    requests('start__gte');
    vi.setSystemTime(may(2, 8));
    wake();
    answerModule(2);
    answer(dayRequest(expected), [sessionWith(7)]);
    expect(page()).toMatchObject({ currentDate: +may(expected), sessions: [{ id: 7 }] });

    // Whoever goes back to yesterday finds it there after the next wake, too.
    dispatch(Page.changeDate({ relativeChange: -1 }));
    requests('start__gte');
    const yesterday = page().currentDate;
    vi.advanceTimersByTime(60_000);
    wake();
    answerModule(2);
    requests('start__gte')[0]?.flush([]);
    expect(page().currentDate).toBe(yesterday);
  });

  it('goes on from a day that was looked up the evening before', () => {
    const { answer, answerModule, dispatch, page, requests, wake } = openAgenda();
    dispatch(Page.changeDate({ relativeChange: 1 }));
    requests('start__gte');
    for (const [today, expected] of [
      [3, 3],
      [4, 5],
    ] as const) {
      vi.setSystemTime(may(today, 8));
      wake();
      answerModule();
      answer(dayRequest(expected), []);
      expect(page().currentDate).toBe(+may(expected));
    }
  });

  it('are gone with their module', () => {
    const { answer, page, refuse, wake } = openAgenda();
    answer(dayRequest(1), [sessionWith(1)]);
    vi.advanceTimersByTime(60_000);
    wake();
    refuse('/modules/2/agenda/', 404);
    expect(page()).toMatchObject({ status: 'failed', module: undefined, sessions: [] });
  });

  it('asks for a day once, unless it failed', () => {
    const { dispatch, answer, refuse, requests, page, toasts } = openAgenda();
    const step = (relativeChange: number) => dispatch(Page.changeDate({ relativeChange }));
    [-1, 1, -1].forEach(step);
    answer(dayRequest(1), [sessionWith(2, { start: may(1, 23).toISOString() }), sessionWith(1)]);
    expect(page().sessions.map(({ id }) => id)).toEqual([1, 2]);

    step(1);
    refuse(dayRequest(3));
    expect([page().sessionsStatus, ...toasts()]).toEqual(['failed', ERROR_TOAST]);

    [-1, 1].forEach(step);
    expect(page().sessionsStatus).toBe('loading');
    expect(requests('start__gte')).toHaveLength(1);
  });

  it('asks with the module for the day that the last visit suggests, and for another only if the days have changed', () => {
    const { answer, answerModule, dispatch, page, requests } = openAgenda();
    vi.setSystemTime(may(2, 8));
    dispatch(enterPage());
    answer(dayRequest(3), [sessionWith(3)]);
    answerModule(2);
    answer(dayRequest(2), [sessionWith(2)]);
    expect(page()).toMatchObject({ currentDate: +may(2), sessions: [{ id: 2 }] });

    dispatch(enterPage());
    answer(dayRequest(2), [sessionWith(2)]);
    answerModule(2);
    expect(requests('start__gte')).toEqual([]);
    expect(page()).toMatchObject({ currentDate: +may(2), sessions: [{ id: 2 }] });
  });

  it('reads the likely day anew if the module had failed, however long ago', () => {
    const { answer, answerModule, dispatch, page, refuse } = openAgenda();
    dispatch(enterPage());
    answer(dayRequest(1), [sessionWith(1)]);
    refuse('/modules/2/agenda/');
    vi.advanceTimersByTime(6000);
    answerModule();
    answer(dayRequest(1), [sessionWith(2)]);
    expect(page()).toMatchObject({ sessions: [{ id: 2 }] });
  });

  it('abandons the reads of a visit that is over', () => {
    const { dispatch, requests } = openAgenda();
    dispatch(Page.submitSearch({ searchTerm: 'tram' }));
    dispatch(Page.sessionExpanded({ sessionId: 1 }));
    dispatch(Page.leavePage());
    expect(requests('/sessions/')).toEqual([]);
  });
});

it('leads out of a calendar that was switched off meanwhile', () => {
  const { answer, answerModule, dispatch, page, requests, wake } = openAgenda();
  requests('start__gte');
  dispatch(Page.changeView({ newView: AgendaViewEnum.Calendar }));
  vi.advanceTimersByTime(60_000);
  wake();
  answerModule();
  answer(dayRequest(1), []);
  expect(page().view).toBe(AgendaViewEnum.List);
});

describe('the address', () => {
  it.each([10, 30, 50, 70, 90])('of the page that follows %i ms after a change is left alone', (stayMs) => {
    const { dispatch } = openAgenda();
    const rewrite = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    vi.advanceTimersByTime(200);
    expect(rewrite).toHaveBeenCalledOnce();

    rewrite.mockClear();
    dispatch(Page.changeTab({ newTab: AgendaTabEnum.MySchedule }));
    vi.advanceTimersByTime(stayMs);
    const written = rewrite.mock.calls.length;
    dispatch(Page.leavePage());
    vi.advanceTimersByTime(200);
    expect(rewrite).toHaveBeenCalledTimes(written);
  });
});

describe('search', () => {
  it('sends the term encoded, and gives its results their details and places', () => {
    const { dispatch, answer, loadPerson, page } = openAgenda();
    loadPerson([]);
    dispatch(Page.submitSearch({ searchTerm: 'Q&A #1+%' }));
    answer('search=Q%26A%20%231%2B%25', [sessionWith(8, { start: may(3, 9).toISOString() }), sessionWith(7)]);

    for (const sessionId of [7, 8, 7]) dispatch(Page.sessionExpanded({ sessionId }));
    for (const id of [7, 8]) answer(`/${id}/?expand=speakers,documents&fields=id,speakers,documents`, { id });
    dispatch(Page.toggleAttendingSession({ sessionId: 8 }));
    answer('/8/subscribe/', { id: 8, capacity: 50, remaining_places: 9 });

    expect(page().dateSeparations).toMatchObject([
      { date: +may(1), sessions: [{ expanded: { id: 7 } }] },
      { date: +may(3), sessions: [{ slim: { remaining_places: 9 }, expanded: { id: 8 } }] },
    ]);
  });
});

describe('the schedule', () => {
  it('toggles sessions side by side, and sends a double tap once', () => {
    const { dispatch, answer, refuse, loadPerson, page, toasts } = openAgenda();
    loadPerson([2, 3]);
    for (const sessionId of [1, 1, 2, 3]) dispatch(Page.toggleAttendingSession({ sessionId }));
    answer('/2/unsubscribe/', { id: 2 });
    refuse('/3/unsubscribe/');
    answer('/1/subscribe/', { id: 1 });

    expect(page()).toMatchObject({ personalAgenda: [3, 1], togglingSessionsInProgress: [] });
    expect(toasts().toSorted()).toEqual(['AGENDA_TOAST_ADDED', 'AGENDA_TOAST_REMOVED', ERROR_TOAST]);
  });

  it('keeps an added session through a reload of the person, leaving the page and a change to the profile', () => {
    const { dispatch, answer, loadPerson, page } = openAgenda();
    loadPerson([]);
    for (const sessionId of [1, 2]) dispatch(Page.toggleAttendingSession({ sessionId }));
    loadPerson([1]);
    dispatch(Page.leavePage());
    for (const id of [1, 2]) answer(`/${id}/subscribe/`, { id });
    dispatch(AuthenticationActions.patchAuthenticatedPerson({ patch: { job_title: 'Mayor' } }));
    expect(page().personalAgenda).toEqual([1, 2]);
  });

  it.each([
    ['as it is seen again', () => TestBed.inject(MissedMessagesService).notice({ hiddenMs: 5000 })],
    [
      'as it opens again, once for pages that open one after the other',
      () => [1, 2].forEach(() => TestBed.inject(Store).dispatch(enterPage())),
    ],
  ])('follows another device %s, and not behind what was tapped meanwhile', (_, comeBack) => {
    const { dispatch, answer, loadPerson, page, requests } = openAgenda();
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/demo/modules/2/agenda/list');
    loadPerson([1]);
    vi.advanceTimersByTime(5000);
    comeBack();
    vi.advanceTimersByTime(2500);

    dispatch(Page.toggleAttendingSession({ sessionId: 2 }));
    answer('/2/subscribe/', { id: 2 });
    answer('/edit-profile/', { personal_agenda: [3] });
    expect(page().personalAgenda).toEqual([1, 2]);
    answer('/edit-profile/', { personal_agenda: [3, 2] });
    expect(page().personalAgenda).toEqual([3, 2]);
    vi.advanceTimersByTime(5000);
    expect(requests('/edit-profile/')).toEqual([]);
  });

  it('reads the day on show again on waking, also if that is another by then, and the others when they are shown', () => {
    const { dispatch, answer, answerModule, page, requests, wake } = openAgenda();
    const step = (relativeChange: number) => dispatch(Page.changeDate({ relativeChange }));
    answer(dayRequest(1), [sessionWith(1)]);
    step(1);
    answer(dayRequest(3), [sessionWith(3)]);
    vi.advanceTimersByTime(60_000);
    wake();
    answerModule();

    step(-1);
    answer(dayRequest(3), [sessionWith(3)]);
    answer(dayRequest(1), [sessionWith(1, { title: 'Moved' })]);
    expect(page()).toMatchObject({ sessionsStatus: 'loaded', sessions: [{ title: 'Moved' }] });
    step(1);
    expect(requests(dayRequest(3))).toHaveLength(1);
  });
});
