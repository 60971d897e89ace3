import { TestBed } from '@angular/core/testing';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { hasMorePages, windowRows } from '@core/data/paging/page-window';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { setUpStore } from '@testing/store-test-bed';
import { Subject } from 'rxjs';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { outcomeOf, pointsScored } from './code-submission';
import { provideGamificationStore } from './gamification-store.providers';
import {
  ChallengePageActions,
  GamificationLeaderboardPageActions as LeaderboardActions,
  GamificationPageActions,
} from './gamification.actions';
import { gamificationFeature } from './gamification.reducer';
import { gamificationSelectors } from './gamification.selectors';
import { LateOutcomeService } from './late-outcome.service';

function setUp() {
  const messages = new Subject<void>();
  const store = setUpStore(provideGamificationStore(), {
    provide: AblyMessagingService,
    useValue: { getMessageStream: () => messages },
  });
  return { ...store, messages };
}

afterEach(() => vi.useRealTimers());

describe('the module page', () => {
  function enter(settings: object = {}) {
    const store = setUp();
    const authenticatedPerson = { id: 1, user: 501 } as AuthenticatedPerson;
    store.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
    store.dispatch(GamificationPageActions.enterPage({ challengeModuleId: 7 }));
    store.respond('/my-progress/', { rank: 4, score: 30 });
    store.respond('/completed-challenges/?user=501', [{ challenge: 1 }, { challenge: 4 }, { challenge: 5 }]);
    store.respond('/modules/7/challenge/', {
      id: 7,
      challenge_ordering: { order_by: 'custom' },
      challenges: [3, 2, 1],
      ...settings,
    });
    store.respond('/challenges/', [
      ...[1, 2, 3].map((id) => ({ id, module: 7, points_awarded: 20 })),
      { id: 4, module: 7, hidden: true },
      { id: 5, module: 8 },
    ]);
    return { ...store, view: () => store.read(gamificationSelectors.selectModuleView(7)) };
  }

  test.each([
    [false, { completed: 2, total: 4 }],
    [true, { completed: 3, total: 5 }],
  ])(
    'lists its own visible challenges in order, and with share_stats_for_all %s, counts %j',
    (share_stats_for_all, count) => {
      expect(enter({ share_stats_for_all }).view()).toMatchObject({
        count,
        completed: [{ id: 1 }],
        incomplete: [{ id: 3 }, { id: 2 }],
      });
    },
  );

  test.each([
    [[1, 2, 4, 5], 'correct', 20],
    [[1, 4, 5], 'incorrect', 0],
  ])('after a lost response, if the completed challenges are %j, the code is %s', (completed, outcome, points) => {
    const { dispatch, respond, respondWithError } = enter();
    const showToast = vi.spyOn(TestBed.inject(LateOutcomeService), 'showToastIfUserLeft').mockReturnValue(true);
    const send = () => dispatch(GamificationPageActions.submitAllChallenges({ challengeModuleId: 7, answer: 'tide' }));
    send();
    respondWithError('/try-code/', 502);
    respondWithError('/completed-challenges/', 502);
    send();
    respondWithError('/try-code/', 422);
    respond(
      '/completed-challenges/',
      completed.map((challenge) => ({ challenge })),
    );
    const results = showToast.mock.calls.map(([result]) => [outcomeOf(result), pointsScored(result)]);
    expect(results).toEqual([
      ['error', 0],
      [outcome, points],
    ]);
  });

  test('a code without a response does not get the points of a code that was sent later', () => {
    const { dispatch, request, requests } = enter();
    const showToast = vi.spyOn(TestBed.inject(LateOutcomeService), 'showToastIfUserLeft').mockReturnValue(true);
    const send = (code: string) => {
      dispatch(GamificationPageActions.submitAllChallenges({ challengeModuleId: 7, answer: code }));
      return request('/try-code/');
    };
    const pendingRequest = send('tide');
    send('beacon').flush([{ points_scored: 20 }]);
    pendingRequest.error(new ProgressEvent('error'));
    expect(requests('/completed-challenges/')).toEqual([]);
    expect(showToast.mock.calls.map(([result]) => [outcomeOf(result), pointsScored(result)])).toEqual([
      ['correct', 20],
    ]);
  });
});

test('a rejected retry is correct if the first request had completed the challenge', () => {
  const { dispatch, respond, respondWithError } = setUp();
  const authenticatedPerson = { id: 1, user: 501 } as AuthenticatedPerson;
  dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
  dispatch(ChallengePageActions.enterPage({ challengeId: 3 }));
  respond('/challenges/3/', { id: 3, points_awarded: 75 });
  respond('/challenge-attempts/', []);
  respond('/completed-challenges/', []);
  const showToast = vi.spyOn(TestBed.inject(LateOutcomeService), 'showToastIfUserLeft').mockReturnValue(true);
  for (const [status, completed] of [
    [502, []],
    [400, [{ challenge: 3 }]],
  ] as const) {
    dispatch(ChallengePageActions.submitChallenge({ challengeId: 3, answer: 'tide' }));
    respondWithError('/challenges/3/code/', status);
    respond('/completed-challenges/', completed);
  }
  expect(showToast.mock.calls.map(([result]) => [outcomeOf(result), pointsScored(result)])).toEqual([
    ['error', 0],
    ['correct', 75],
  ]);
});

test.each([
  [0, ['٧', '7']],
  [3, ['7']],
])('with a limit of %d attempts, a code in non-Latin digits is sent as %j', (attempts_limit, codes) => {
  const { dispatch, respond, request, requests } = setUp();
  dispatch(ChallengePageActions.enterPage({ challengeId: 3 }));
  respond('/challenges/3/', { id: 3, attempts_limit });
  respond('/challenge-attempts/', []);
  vi.spyOn(TestBed.inject(LateOutcomeService), 'showToastIfUserLeft').mockReturnValue(true);
  dispatch(ChallengePageActions.submitChallenge({ challengeId: 3, answer: '٧' }));
  for (const code of codes) {
    const sent = request('/challenges/3/code/');
    expect(sent.request.body).toEqual({ code });
    sent.flush({}, { status: 422, statusText: 'Wrong' });
  }
  expect(requests('/challenges/3/code/')).toEqual([]);
});

describe('the leaderboard', () => {
  const FIRST_PAGE = '/leaderboard/cursor/';
  const page = (number: number) => ({
    previous: number > 0 ? `/page/${number - 1}` : null,
    next: `/page/${number + 1}`,
    results: [{ person: number }],
  });

  function enter() {
    vi.useFakeTimers();
    const store = setUp();
    store.dispatch(LeaderboardActions.enterPage({ challengeModuleId: 7 }));
    store.respond(FIRST_PAGE, page(0));
    const window = () => store.read(gamificationFeature.selectLeaderboard);
    return {
      ...store,
      window,
      loadedPeople: () => windowRows(window(), ({ person }) => person).map(({ person }) => person),
      scroll: (position: 'top' | 'bottom') => store.dispatch(LeaderboardActions.scrollTo({ position })),
      somebodyScores: () => {
        store.messages.next();
        vi.advanceTimersByTime(13_000);
      },
    };
  }

  test('reloads once after a burst of changes, and rarely while changes continue', () => {
    const { messages, requests } = enter();
    const play = (scores: number) => {
      let reloads = 0;
      for (let score = 0; score < scores; score++) {
        messages.next();
        vi.advanceTimersByTime(200);
        for (const request of requests(FIRST_PAGE)) {
          request.flush(page(0));
          reloads++;
        }
      }
      return reloads;
    };
    expect(play(10)).toBe(0);
    vi.advanceTimersByTime(13_000);
    expect(requests(FIRST_PAGE).map((request) => request.flush(page(0)))).toHaveLength(1);

    const reloadsInAMinute = play(300);
    expect(reloadsInAMinute).toBeGreaterThanOrEqual(2);
    expect(reloadsInAMinute).toBeLessThanOrEqual(4);
  });

  test('cancels a pending page when the first page is reloaded', () => {
    const { respond, requests, scroll, somebodyScores } = enter();
    somebodyScores();
    scroll('bottom');
    respond(FIRST_PAGE, page(0));
    expect(requests('/page/')).toEqual([]);
  });

  test('keeps two pages loaded, and reloads after changes only at the top and while the page is open', () => {
    const { respond, dispatch, requests, loadedPeople, scroll, somebodyScores, window } = enter();
    for (const number of [1, 2, 3]) {
      scroll('bottom');
      respond(`/page/${number}`, page(number));
    }
    somebodyScores();
    expect([loadedPeople(), requests(FIRST_PAGE)]).toEqual([[2, 3], []]);

    // The ranking has changed in the meantime, and its top is now only one page away.
    scroll('top');
    respond('/page/1', page(0));
    expect([loadedPeople(), hasMorePages(window(), 'top')]).toEqual([[0, 2], false]);
    TestBed.inject(MissedMessagesService).reportGap();
    vi.advanceTimersByTime(10_000);
    expect(requests(FIRST_PAGE)).toEqual([]);
    somebodyScores();
    respond(FIRST_PAGE, page(0));
    expect(loadedPeople()).toEqual([0]);

    dispatch(LeaderboardActions.leavePage());
    somebodyScores();
    expect(requests(FIRST_PAGE)).toEqual([]);
  });

  test('sends no request without a cursor, and stops loading when a page fails', () => {
    const { respondWithError, requests, loadedPeople, scroll, window, toasts } = enter();
    scroll('top');
    expect(requests('')).toEqual([]);
    scroll('bottom');
    respondWithError('/page/1');
    expect([loadedPeople(), window().hasFailed, toasts().length]).toEqual([[0], true, 1]);
  });
});
