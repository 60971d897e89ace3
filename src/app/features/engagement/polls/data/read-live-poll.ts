import { inject } from '@angular/core';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import type { Read } from '@core/loading/read-latest';
import { readLive } from '@core/loading/read-live';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { RealtimeEventTypeEnum, type TopicMessage } from '@core/realtime/realtime.model';
import { filterNotNull } from '@core/streams/filter-not-null';
import { spreadOut } from '@core/streams/spread-out';
import { untilTurn, WAITS } from '@core/streams/waits';
import { Store, type Action, type ActionCreator } from '@ngrx/store';
import {
  concat,
  delay,
  distinctUntilChanged,
  EMPTY,
  filter,
  map,
  merge,
  pairwise,
  startWith,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
  withLatestFrom,
  type Observable,
} from 'rxjs';
import {
  awaitsStanding,
  currentPollId,
  currentStanding,
  nameOfShown,
  type LivePollData,
  type LivePollState,
} from './live-poll';
import { LivePollService } from './live-poll.service';
import { injectIsOwnAnswer } from './own-answer';
import { PollAnswerQueue } from './poll-answer-queue.service';
import { answerDraftId } from './poll-drafts';
import type { LivePollGroup, PollGroup, PollResponse } from './poll.model';

interface LivePollId {
  livePollGroupId: number;
}

type OpenLivePoll = ActionCreator<string, (props: LivePollId) => LivePollId & Action>;

interface LivePollScreen extends Pick<Read<OpenLivePoll>, 'on' | 'until' | 'failure' | 'quiet'> {
  selectState: (state: object) => LivePollState;
  /** The session that the user's answers belong to. */
  sessionId: () => number | null;
  /** Puts what has come in the place of what is on show. */
  loaded: (data: LivePollData) => Action;
}

/** How long the first question waits until it is known where the user stands. */
const PATIENCE_MS = 5000;
const QUESTION_TOPICS = ['pollgroup', 'poll', 'pollintermission', 'ratingpoll', 'textpoll', 'choicepoll'];

/**
 * The body of an effect that follows a live poll. What has to be read follows from what is on show, which messages tell
 * a full hall at once. Each phone asks for what it then lacks at a moment of its own.
 */
export function readLivePoll({ selectState, sessionId, loaded, ...screen }: LivePollScreen): Observable<Action> {
  const answers = inject(PollAnswerQueue);
  const isOwnAnswer = injectIsOwnAnswer();
  const livePoll = inject(LivePollService);
  const messaging = inject(AblyMessagingService);
  const store = inject(Store);
  const state = store.selectSignal(selectState);
  const state$ = store.select(selectState);

  const livePollGroup$ = state$.pipe(
    map(({ item }) => item?.livePollGroup),
    filterNotNull(),
  );
  const readForShown = (read: (livePollGroup: LivePollGroup) => Observable<LivePollData>) =>
    livePollGroup$.pipe(take(1), switchMap(read), map(loaded));
  const isLoaded$ = state$.pipe(
    filter((state) => state.status === 'loaded' && !lackedBy(state)),
    take(1),
  );
  /**
   * Emits, in this phone's turn, when the staff have opened the vote: people may have registered or been given a proxy
   * since. Everybody taps then, so that no tap hastens it.
   */
  const opened$ = livePollGroup$.pipe(
    pairwise(),
    filter(([last, now]) => now.can_answer && !last.can_answer),
    switchMap(() => timer(untilTurn(WAITS.everybody))),
  );
  /**
   * Emits when the staff have put on something else, once that is there, and then whenever they open the vote on it. Until
   * the first answer is asked for, a tap does hasten it, as nothing is known yet of who may vote.
   */
  const next$ = livePollGroup$.pipe(
    map(nameOfShown),
    distinctUntilChanged(),
    switchMap((_, index) => concat(index > 0 ? isLoaded$.pipe(spreadOut()) : EMPTY, opened$)),
  );
  const lacking$ = state$.pipe(map(lackedBy), distinctUntilChanged(), filter(Boolean));

  /** The live poll as a message brings it, or `null` if that says only that something has changed. */
  const hear = (livePollGroupId: number) =>
    messaging.getTopicStream<Partial<LivePollGroup>>('livepollgroup').pipe(
      filter(({ data }) => data.id === livePollGroupId),
      map(({ action, data }) => (action !== RealtimeEventTypeEnum.Delete && 'object_id' in data ? data : null)),
    );
  const show = (heard: Partial<LivePollGroup> | null) => {
    const held = state().item?.livePollGroup;
    // What its group lacked before may be there by now.
    if (held && heard) store.dispatch(loaded({ livePollGroup: { ...held, ...heard }, searchedFor: undefined }));
  };
  const edited$ = messaging
    .getTopicStream<{ id?: number }>(...QUESTION_TOPICS)
    .pipe(filter((message) => concerns(state().item?.pollGroup, message)));
  const isOnItsWay = ({ poll = NaN }: Partial<PollResponse>) =>
    answers.onTheirWay(answerDraftId(poll, state().item?.sessionId)).length > 0;
  const answered$ = messaging.getTopicStream<Partial<PollResponse>>('pollresponse').pipe(
    filter(({ data }) => isOwnAnswer(data)),
    spreadOut(),
    // Only now, as the message may come before the answer to this phone's own request.
    filter((message) => !isOnItsWay(message.data) && isNews(state(), message)),
  );

  const readQuestions = () => readForShown((livePollGroup) => livePoll.loadQuestions(livePollGroup));
  /** The live poll names what is on show, and so the group whose questions are needed. */
  const readAll = ({ livePollGroupId }: LivePollId) =>
    livePoll.load(livePollGroupId).pipe(
      // What is heard meanwhile is newer than the answer.
      withLatestFrom(hear(livePollGroupId).pipe(startWith(null))),
      tap(([answer, heard]) =>
        store.dispatch(loaded({ livePollGroup: { ...answer, ...heard }, sessionId: sessionId() })),
      ),
      switchMap(readQuestions),
    );

  /** What is on show. */
  const shown$ = readLive({
    ...screen,
    changes: ({ livePollGroupId }) =>
      merge(
        hear(livePollGroupId).pipe(
          tap(show),
          spreadOut(),
          // Without any questions, the first read has failed.
          filter((heard) => !heard || !state().item?.pollGroup),
          map(() => 'all'),
        ),
        merge(edited$, lacking$).pipe(
          spreadOut(),
          map(() => 'questions'),
        ),
      ),
    read: readAll,
    // After missed messages, the group that was on show may be gone.
    reload: (trigger, _, changes) =>
      changes.length > 0 && !changes.includes('all') ? readQuestions() : readAll(trigger),
  });

  /** Has the first question wait no longer. */
  const overdue$ = state$.pipe(
    filter(awaitsStanding),
    take(1),
    delay(PATIENCE_MS),
    map(() => loaded({ standings: {} })),
    takeUntil(state$.pipe(filter(({ item }) => !!item?.standings))),
  );
  /** Where the user stands on the question on show. */
  const standing$ = readLive({
    ...screen,
    changes: () =>
      merge(
        next$,
        answered$,
        // Whoever saves a question may have changed who votes on it.
        edited$.pipe(
          filter(({ topic, data }) => topic === 'poll' && data.id === state().item?.livePollGroup.object_id),
          spreadOut(WAITS.aside),
        ),
      ),
    read: () =>
      merge(
        readForShown((livePollGroup) => livePoll.loadStanding(livePollGroup, sessionId())),
        overdue$,
      ),
    isReadAtStart: true,
    // The question is shown all the same.
    failure: () => loaded({ standings: {} }),
    quiet: true,
  });

  return merge(shown$, standing$);
}

/** Names what is on show if the questions lack it, or are not those of its group: staff may put on the group first. */
function lackedBy({ status, item }: LivePollState): string | undefined {
  if (!item?.pollGroup) return undefined;
  const [groupId = item.pollGroup.id] = item.livePollGroup.pollgroups;
  return status === 'loading' || groupId !== item.pollGroup.id ? nameOfShown(item.livePollGroup) : undefined;
}

/** Whether an answer of the user's own changes where they stand. This phone knows those that it has sent itself. */
function isNews({ item }: LivePollState, { action, data }: TopicMessage<Partial<PollResponse>>): boolean {
  if (!item || !data.poll || data.poll !== currentPollId(item.livePollGroup)) return false;
  const standing = currentStanding(item);
  if (action === RealtimeEventTypeEnum.Delete) return !!standing.pollResponse;
  return data.response_obj
    ? !isDeepEqual(data.response_obj.response, standing.pollResponse?.response_obj.response)
    : !standing.hasSubmittedProxyResponses;
}

/** Whether a message is about one of the poll's questions. Nobody knows to which group a new one belongs. */
function concerns(pollGroup: PollGroup | undefined, { topic, action, data }: TopicMessage<{ id?: number }>): boolean {
  if (!pollGroup || data.id === undefined) return true;
  const { polls, intermissions } = pollGroup;
  const held: Partial<Record<string, ({ id: number } | null)[]>> = {
    pollgroup: [pollGroup],
    poll: polls,
    pollintermission: intermissions,
    ratingpoll: polls.map(({ ratingpoll }) => ratingpoll),
    textpoll: polls.map(({ textpoll }) => textpoll),
    choicepoll: polls.map(({ choicepoll }) => choicepoll),
  };
  const mayBeNew = action === RealtimeEventTypeEnum.Create && topic !== 'pollgroup';
  return mayBeNew || !!held[topic]?.some((record) => record?.id === data.id);
}
