import { TestBed } from '@angular/core/testing';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { filter, Subject } from 'rxjs';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { QandaPageEffects } from './qanda-page.effects';
import { QandaPageActions as Page } from './qanda.actions';
import type { QandaQuestion, QandaSession } from './qanda.model';
import { qandaFeature } from './qanda.reducer';
import { qandaSelectors } from './qanda.selectors';
import { QandaService } from './qanda.service';
import { mayChangeOrder, isQuestionLimitReached, listedQuestions } from './question-rules';

const QANDA = { id: 1, display_order: 'votes', display_on_mobile: true } as QandaSession;
const question = (id: number, fields: Partial<QandaQuestion> = {}) =>
  ({ id, qanda: 1, num_votes: 0, asked_by: null, anonymous_id: null, is_visible: true, ...fields }) as QandaQuestion;

describe('rules', () => {
  const person = { personId: 7, anonymousToken: 'device' };
  const visitor = { anonymousToken: 'device' };
  const questions = [
    question(1),
    question(2, { archived: true, asked_by: 7 }),
    question(3, { answered: true }),
    question(4, { is_visible: false, asked_by: 7 }),
    question(5, { is_visible: false, anonymous_id: 'device' }),
    question(6, { qanda: 2, asked_by: 7 }),
  ];

  test.each([
    [{}, person, [1, 4, 5]],
    [{ is_moderated: true }, person, [1, 4]],
    [{ is_moderated: true }, visitor, [1, 5]],
    [{ is_moderated: true }, {}, [1]],
    [{ display_on_mobile: false }, person, []],
  ])('a Q&A with %j shows %j the questions %j', (settings, participant, ids) => {
    const listed = listedQuestions({ ...QANDA, ...settings }, questions, [], participant);
    expect(listed.map((bundle) => bundle.question.id)).toEqual(ids);
  });

  test.each([
    [null, false],
    [0, false],
    [2, true],
    [3, false],
  ])('with two own questions, one of them archived, a limit of %s is reached: %s', (questions_limit, reached) => {
    expect(isQuestionLimitReached({ ...QANDA, questions_limit }, questions, person)).toBe(reached);
  });

  test.each([
    ['create', question(9, { asked_by: 7 }), false],
    ['create', question(9, { anonymous_id: 'device' }), true],
    ['create', question(9, { is_visible: false }), false],
    ['delete', question(9), false],
    ['delete', question(1), true],
    ['update', question(9), true],
    ['update', question(1, { num_votes: 1 }), true],
    ['update', question(1, { num_votes: undefined }), true],
    ['update', question(1, { answered: true }), false],
  ] as const)('%s of %j may change the order of a moderated Q&A: %s', (action, data, expected) => {
    expect(mayChangeOrder({ action, data }, questions, person, true)).toBe(expected);
  });
});

describe('the page', () => {
  const FIRST = 'cursor/?ordering=-num_votes%2Ccreated';
  const page = (ids: number[], next: string | null = null, previous: string | null = null) => ({
    next,
    previous,
    results: ids.map((id) => question(id)),
  });

  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  function openPage(settings: Partial<QandaSession> = {}, firstPage = page([1, 2], '/after-2')) {
    const messages = new Subject<{ topic: string; action: string; data: object }>();
    const getTopicStream = (topic: string) => messages.pipe(filter((message) => message.topic === topic));
    const store = setUpStore(
      provideState(qandaFeature),
      provideEffects(QandaPageEffects),
      { provide: AnalyticsService, useValue: { viewPage: () => undefined } },
      { provide: AblyMessagingService, useValue: { getTopicStream } },
    );
    store.dispatch(Page.enterPage({ qandaId: 1 }));
    store.respond('/qanda/1/', { ...QANDA, ...settings });
    store.respond('/qanda-votes/', []);
    store.respond('cursor/?ordering=', firstPage);
    const qandaService = TestBed.inject(QandaService);
    const receive = (topic: string, action: string, data: object) => messages.next({ topic, action, data });
    /** The delay before a reload is up to 13 seconds for each of the two loaded pages. */
    const waitUntilQuiet = () => vi.advanceTimersByTime(26_000);
    return {
      ...store,
      drafts: qandaService.drafts,
      ask: (text: string) => {
        qandaService.drafts.setText(1, text);
        for (const question of qandaService.startSending(1, store.read(qandaSelectors.selectAllQuestions)))
          store.dispatch(Page.submitQuestion({ qandaId: 1, question }));
      },
      questionIds: () => store.read(qandaSelectors.selectAllQuestions).map(({ id }) => id),
      receive,
      receiveUpdate: () => {
        receive('qandaquestion', 'update', question(9));
        waitUntilQuiet();
      },
      waitUntilQuiet,
      votes: () => store.read(qandaSelectors.selectAllQuestions).map(({ num_votes }) => num_votes),
      scrollDown: () => store.dispatch(Page.scrollTo({ position: 'bottom' })),
    };
  }

  test('a refresh keeps the ordering, and skips no question that was pushed to the next page', () => {
    const { receiveUpdate, respond, questionIds, scrollDown } = openPage();
    scrollDown();
    respond('/after-2', page([3, 4], null, '/before-3'));

    receiveUpdate();
    respond(FIRST, page([9, 1], '/after-1'));
    respond('/after-1', page([2, 3], '/after-3', '/before-2'));
    expect(questionIds()).toEqual([9, 1, 2, 3]);
  });

  test('after missed messages, reloads the settings and the loaded pages without moving the list', () => {
    const { respond, requests, questionIds, read, scrollDown } = openPage();
    scrollDown();
    respond('/after-2', page([3, 4], '/after-4', '/before-3'));
    scrollDown();
    respond('/after-4', page([5], null, '/before-5'));

    vi.advanceTimersByTime(10_000);
    TestBed.inject(MissedMessagesService).reportGap();
    vi.advanceTimersByTime(10_000);
    respond('/after-2', page([3, 4], '/after-4', '/before-3'));
    respond('/after-4', page([5, 6], null, '/before-5'));
    respond('/qanda/1/', { ...QANDA, name: 'Renamed' });
    expect(questionIds()).toEqual([3, 4, 5, 6]);
    expect(read(qandaSelectors.selectPageView)?.qanda.name).toBe('Renamed');
    expect(requests(FIRST)).toEqual([]);
  });

  test('a failed page can be loaded again, and a late refresh does not undo the scroll', () => {
    const { receiveUpdate, respond, respondWithError, request, questionIds, scrollDown, toasts } = openPage();
    scrollDown();
    respondWithError('/after-2');
    expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);

    receiveUpdate();
    const refresh = request(FIRST);
    scrollDown();
    respond('/after-2', page([3, 4], '/after-4', '/before-3'));
    scrollDown();
    respond('/after-4', page([5], null, '/before-5'));
    refresh.flush(page([9, 1], '/after-1'));
    respond('/after-2', page([3, 4], '/after-4', '/before-3'));
    respond('/after-4', page([5], null, '/before-5'));
    expect(questionIds()).toEqual([3, 4, 5]);
  });

  test.each(['the refresh', 'the next page'])(
    'scrolling during a refresh skips no questions, even if %s responds first',
    (first) => {
      const { receiveUpdate, respond, request, questionIds, scrollDown } = openPage();
      receiveUpdate();
      const refresh = request(FIRST);
      scrollDown();
      const next = request('/after-2');
      const arrivals = [
        () => refresh.flush(page([9, 1], '/after-1')),
        () => next.flush(page([3, 4], null, '/before-3')),
      ];
      for (const arrive of first === 'the refresh' ? arrivals : arrivals.toReversed()) arrive();
      respond('/after-1', page([2, 3], '/after-3', '/before-2'));
      expect(questionIds()).toEqual([9, 1, 2, 3]);
    },
  );

  test('a message updates its question immediately, and the order is reloaded once voting pauses', () => {
    const { respond, receive, questionIds, request, requests, votes, waitUntilQuiet } = openPage();
    const receiveQuestion = (id: number, fields: Partial<QandaQuestion>, action = 'update') =>
      receive('qandaquestion', action, question(id, fields));
    receiveQuestion(1, { num_votes: 3 });
    for (const num_votes of [1, 2, 5]) receiveQuestion(2, { num_votes });
    receiveQuestion(1, { num_votes: 2 });
    expect(votes()).toEqual([2, 5]);
    expect(requests(FIRST)).toEqual([]);

    waitUntilQuiet();
    const refresh = request(FIRST);
    receiveQuestion(1, { num_votes: 6, text: 'Why?' });
    receiveQuestion(3, {}, 'delete');
    const results = [question(2, { num_votes: 5 }), question(1, { num_votes: 2 })];
    refresh.flush({ ...page([]), results });
    // The messages that arrived during the request are newer than its response, so their changes are kept.
    expect([questionIds(), votes()]).toEqual([
      [2, 1],
      [5, 6],
    ]);
    waitUntilQuiet();
    respond(FIRST, page([1, 2]));

    receiveQuestion(1, { answered: true });
    waitUntilQuiet();
    expect(requests(FIRST)).toEqual([]);
  });

  test.each([
    ['date', 2, {}, [9, 1, 2]],
    ['date', 0, {}, [1, 2]],
    ['date', 2, { is_visible: false }, [1, 2]],
    ['votes', 2, {}, [1, 2]],
  ] as const)(
    'sorted by %s, a new question from minute %i with %j immediately changes the list to %j',
    (display_order, minute, fields, ids) => {
      const created = (at: number) => ({ created: `2026-06-10T10:0${at}:00Z` });
      const { receive, questionIds } = openPage(
        { display_order },
        { ...page([]), results: [1, 2].map((id) => question(id, created(1))) },
      );
      receive('qandaquestion', 'create', question(9, { ...created(minute), ...fields }));
      expect(questionIds()).toEqual(ids);
    },
  );

  test('continuous votes cause few reloads, and scrolling reloads the order immediately', () => {
    const { respond, receive, questionIds, requests, scrollDown } = openPage();
    let reloadCount = 0;
    for (let vote = 1; vote <= 600; vote++) {
      receive('qandaquestion', 'update', question(7, { num_votes: vote }));
      vi.advanceTimersByTime(100);
      for (const refresh of requests(FIRST)) {
        refresh.flush(page([1, 2], '/after-2'));
        reloadCount++;
      }
    }
    expect(reloadCount).toBeGreaterThanOrEqual(2);
    expect(reloadCount).toBeLessThanOrEqual(4);

    receive('qandaquestion', 'update', question(7, { num_votes: 601 }));
    scrollDown();
    vi.advanceTimersByTime(500);
    respond(FIRST, page([7, 1], '/after-1'));
    respond('/after-2', page([3, 4], null, '/before-3'));
    respond('/after-1', page([2, 3], null, '/before-2'));
    expect(questionIds()).toEqual([7, 1, 2, 3]);
  });

  test('a double tap votes once, and a refresh before the response does not count the vote twice', () => {
    const { dispatch, receiveUpdate, respond, request, read } = openPage();
    dispatch(Page.submitVote({ qandaId: 1, questionId: 1 }));
    dispatch(Page.submitVote({ qandaId: 1, questionId: 1 }));
    const vote = request('/vote/');

    receiveUpdate();
    respond(FIRST, { ...page([]), results: [question(1, { num_votes: 1 })] });
    vote.flush({ question: 1, person: null, anonymous_id: 'device' });
    expect(read(qandaSelectors.selectAllQuestions)[0]?.num_votes).toBe(1);
    expect(read(qandaFeature.selectQandaVotes)).toHaveLength(1);
  });

  test('the order is reloaded after a vote that was counted before its message arrived', () => {
    const { respond, dispatch, receive, questionIds, waitUntilQuiet } = openPage();
    dispatch(Page.submitVote({ qandaId: 1, questionId: 2 }));
    respond('/vote/', { question: 2, person: null, anonymous_id: 'device' });
    receive('qandaquestion', 'update', question(2, { num_votes: 1 }));
    waitUntilQuiet();
    respond(FIRST, page([2, 1]));
    expect(questionIds()).toEqual([2, 1]);
  });

  test.each([502, 400])(
    'after a %i response, a vote that the server has stored is shown, and counted once',
    (status) => {
      const { dispatch, receiveUpdate, respond, respondWithError, read, toasts } = openPage();
      const authenticatedPerson = { id: 7 } as AuthenticatedPerson;
      dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
      receiveUpdate();
      respond(FIRST, { ...page([]), results: [question(1, { num_votes: 1 })] });
      dispatch(Page.submitVote({ qandaId: 1, questionId: 1 }));
      respondWithError('/vote/', status, { detail: 'You have already voted for this question.' });
      respond('/qanda-votes/', [{ question: 1, person: 7, anonymous_id: null }]);
      expect(read(qandaSelectors.selectPageView)?.bundles).toMatchObject([
        { userHasVoted: true, question: { num_votes: 1 } },
      ]);
      expect(toasts()).toEqual(['QANDA_QUESTION_UPVOTE_TOAST']);
    },
  );

  test.each([
    ['is kept', 'Who?', 'Why?'],
    ['is not kept if the server has it', 'Why?', ''],
  ])('the text of a question without a response %s', (_, storedText, keptText) => {
    const { ask, dispatch, respond, drafts, request } = openPage();
    const authenticatedPerson = { id: 7 } as AuthenticatedPerson;
    dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
    ask('Why?');
    request('/qanda/1/questions/');
    vi.advanceTimersByTime(60_000);
    respond('/cursor/', { ...page([]), results: [question(3, { text: storedText, asked_by: 7 })] });
    expect(drafts.textOf(1)).toBe(keptText);
  });

  test('a new question appears as soon as it is stored, and the next refresh sorts it', () => {
    const { ask, respond, receiveUpdate, questionIds, request, waitUntilQuiet } = openPage();
    receiveUpdate();
    const refresh = request(FIRST);
    ask('Why?');
    respond('/qanda/1/questions/', question(3));
    expect(questionIds()).toEqual([3, 1, 2]);
    // The server sent this response before it stored question 3, which must stay in the list.
    refresh.flush(page([2, 1]));
    expect(questionIds()).toEqual([3, 2, 1]);
    waitUntilQuiet();
    respond(FIRST, page([1, 3], '/after-3'));
    expect(questionIds()).toEqual([1, 3]);
  });

  test('a question is no longer pending if a refresh returns it before its own response', () => {
    const { ask, dispatch, receiveUpdate, respond, read } = openPage();
    const authenticatedPerson = { id: 7 } as AuthenticatedPerson;
    dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
    ask('Why?');
    const inFlight = () => TestBed.inject(QandaService).inFlight(1, read(qandaSelectors.selectAllQuestions));
    expect(inFlight()).toHaveLength(1);
    receiveUpdate();
    respond(FIRST, { ...page([]), results: [question(3, { text: 'Why?', asked_by: 7 })] });
    expect(inFlight()).toEqual([]);
  });

  test('a message updates the settings, and the end of moderation reloads the questions', () => {
    const { respond, receive, questionIds, read, requests, waitUntilQuiet } = openPage({ is_moderated: true });
    receive('qandaquestion', 'create', question(3, { is_visible: false }));
    receive('qandasession', 'update', { ...QANDA, is_moderated: true, name: 'Renamed' });
    waitUntilQuiet();
    expect([read(qandaSelectors.selectPageView)?.qanda.name, requests('')]).toEqual(['Renamed', []]);
    receive('qandasession', 'update', { ...QANDA, is_moderated: false });
    waitUntilQuiet();
    respond(FIRST, page([3, 1]));
    expect(questionIds()).toEqual([3, 1]);
  });

  test.each<[string, object, number]>([
    ['create', { id: 9, created: '2026-06-10T10:09:00Z' }, 0],
    ['update', { id: 2, num_votes: 5 }, 0],
    ['update', { id: 7, num_votes: 5, created: '2026-06-10T10:01:00Z' }, 0],
    ['delete', { id: 2 }, 0],
    // A question that was approved late.
    ['update', { id: 8, created: '2026-06-10T10:04:30Z' }, 1],
  ])('with the newest question first, %s of %j costs %i requests', (action, fields, count) => {
    const results = [1, 2].map((id) => question(id, { created: `2026-06-10T10:0${6 - id}:00Z` }));
    const { receive, requests, waitUntilQuiet } = openPage(
      { display_order: 'date' },
      { ...page([], '/after-2'), results },
    );
    receive('qandaquestion', action, question(NaN, fields));
    waitUntilQuiet();
    expect(requests('')).toHaveLength(count);
  });

  test('more than two pages stay loaded while most of their questions are answered', () => {
    const { respond, questionIds, scrollDown } = openPage();
    const answered = (...ids: number[]) => ids.map((id) => question(id, { answered: true }));
    scrollDown();
    respond('/after-2', { ...page([], '/after-4', '/before-3'), results: answered(3, 4) });
    scrollDown();
    respond('/after-4', { ...page([], '/after-6', '/before-5'), results: answered(5, 6) });
    expect(questionIds()).toEqual([1, 2, 3, 4, 5, 6]);
    scrollDown();
    respond('/after-6', page([7, 8], null, '/before-7'));
    expect(questionIds()).toEqual([5, 6, 7, 8]);
  });

  test('a question is still being sent after the page closes, and its text is kept if it fails', () => {
    const { ask, dispatch, drafts, respondWithError, toasts } = openPage();
    ask(' Why? ');
    dispatch(Page.leavePage());
    respondWithError('/questions/', 400, { detail: 'Too late.' });
    expect(toasts()).toEqual(['Too late.']);
    expect(drafts.textOf(1)).toBe(' Why? ');
  });
});
