import { inject, type Signal } from '@angular/core';
import { RealtimeEventTypeEnum, type TopicMessage } from '@core/api/models/realtime.model';
import type { Read } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { staggeredDelay, DELAYS } from '@core/util/streams/delays';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { stagger } from '@core/util/streams/stagger';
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
  awaitsResponseStatus,
  currentPollId,
  currentResponseStatus,
  visibleQuestionKey,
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

interface LivePollScreen extends Pick<Read<OpenLivePoll>, 'on' | 'until' | 'failure' | 'suppressErrorToast'> {
  selectState: (state: object) => LivePollState;
  /** The id of the session that the user's answers belong to. Null outside a session. */
  sessionId: () => number | null;
  createLoadedAction: (data: LivePollData) => Action;
}

/** If the response status takes longer than this to load, the first question is shown without the status. */
const RESPONSE_STATUS_TIMEOUT_MS = 5000;
const QUESTION_TOPICS = ['pollgroup', 'poll', 'pollintermission', 'ratingpoll', 'textpoll', 'choicepoll'];

/**
 * Loads a live poll and keeps it up to date, in an effect: `createEffect(() => readLivePoll({ … }))`. All clients get
 * the live poll's messages simultaneously, so each client delays its requests by a random time.
 */
export function readLivePoll(screen: LivePollScreen): Observable<Action> {
  return new LivePollReader(screen).follow();
}

/**
 * Keeps the visible question and the user's response status up to date, with separate requests. The response status
 * contains the user's earlier answer, and how many votes the user may cast.
 */
class LivePollReader {
  private readonly answerQueue = inject(PollAnswerQueue);
  private readonly isOwnAnswer = injectIsOwnAnswer();
  private readonly livePoll = inject(LivePollService);
  private readonly messaging = inject(AblyMessagingService);
  private readonly store = inject(Store);
  private readonly state: Signal<LivePollState>;
  private readonly state$: Observable<LivePollState>;

  constructor(private readonly screen: LivePollScreen) {
    this.state = this.store.selectSignal(screen.selectState);
    this.state$ = this.store.select(screen.selectState);
  }

  follow(): Observable<Action> {
    return merge(this.followQuestion(), this.followResponseStatus());
  }

  // The visible question

  private followQuestion(): Observable<Action> {
    return readLive({
      ...this.screen,
      changes: ({ livePollGroupId }) =>
        merge(
          this.whenLivePollOutdated(livePollGroupId).pipe(map(() => 'live poll' as const)),
          merge(this.whenQuestionEdited(), this.whenQuestionMissing()).pipe(
            stagger(),
            map(() => 'questions' as const),
          ),
        ),
      read: ({ livePollGroupId }) => this.readLivePollAndQuestions(livePollGroupId),
      // If `changes` is empty, messages may have been missed, and the poll group may have been deleted. The live poll
      // is then read first, because it contains the id of the current poll group.
      reload: ({ livePollGroupId }, _, changes) =>
        changes.length > 0 && !changes.includes('live poll')
          ? this.readQuestions()
          : this.readLivePollAndQuestions(livePollGroupId),
    });
  }

  /** Reads the live poll first, because it contains the id of the poll group with the visible question. */
  private readLivePollAndQuestions(livePollGroupId: number): Observable<Action> {
    return this.livePoll.load(livePollGroupId).pipe(
      // A message that arrives during the request is newer than the response, so the message's fields replace those of
      // the response.
      withLatestFrom(this.livePollMessages(livePollGroupId).pipe(startWith(null))),
      tap(([response, message]) =>
        this.updateState({ livePollGroup: { ...response, ...message }, sessionId: this.screen.sessionId() }),
      ),
      switchMap(() => this.readQuestions()),
    );
  }

  private readQuestions(): Observable<Action> {
    return this.readForLivePoll((livePollGroup) => this.livePoll.loadQuestions(livePollGroup));
  }

  /** Updates the state with the live poll in each message. Emits if the live poll must be reloaded. */
  private whenLivePollOutdated(livePollGroupId: number): Observable<unknown> {
    return this.livePollMessages(livePollGroupId).pipe(
      tap((message) => {
        const previous = this.state().item?.livePollGroup;
        // Clears `questionAtRequest`, so that a question that the poll group lacked earlier is requested again.
        if (previous && message)
          this.updateState({ livePollGroup: { ...previous, ...message }, questionAtRequest: undefined });
      }),
      stagger(),
      // If the message contains the live poll, no request is needed, unless the questions are missing because the first
      // read has failed.
      filter((message) => !message || !this.state().item?.pollGroup),
    );
  }

  /** Emits the changed live poll. Emits `null` if the live poll was deleted, or if the message doesn't contain it. */
  private livePollMessages(livePollGroupId: number): Observable<Partial<LivePollGroup> | null> {
    return this.messaging.getTopicStream<Partial<LivePollGroup>>('livepollgroup').pipe(
      filter(({ data }) => data.id === livePollGroupId),
      map(({ action, data }) => (action !== RealtimeEventTypeEnum.Delete && 'object_id' in data ? data : null)),
    );
  }

  private whenQuestionEdited(): Observable<TopicMessage<{ id?: number }>> {
    return this.messaging
      .getTopicStream<{ id?: number }>(...QUESTION_TOPICS)
      .pipe(filter((message) => mayConcernPollGroup(this.state().item?.pollGroup, message)));
  }

  private whenQuestionMissing(): Observable<unknown> {
    return this.state$.pipe(map(missingQuestion), distinctUntilChanged(), filter(Boolean));
  }

  // The response status

  private followResponseStatus(): Observable<Action> {
    return readLive({
      ...this.screen,
      changes: () => merge(this.whenQuestionOrVoteOpened(), this.whenAnsweredElsewhere(), this.whenVisiblePollEdited()),
      read: () => merge(this.readResponseStatus(), this.responseStatusTimeout()),
      isReadAtStart: true,
      // If the response status fails to load, shows the question without it.
      failure: () => this.screen.createLoadedAction({ responseStatuses: {} }),
      suppressErrorToast: true,
    });
  }

  private readResponseStatus(): Observable<Action> {
    return this.readForLivePoll((livePollGroup) =>
      this.livePoll.loadResponseStatus(livePollGroup, this.screen.sessionId()),
    );
  }

  /** If the response status takes too long to load, shows the first question without it. */
  private responseStatusTimeout(): Observable<Action> {
    return this.state$.pipe(
      filter(awaitsResponseStatus),
      take(1),
      delay(RESPONSE_STATUS_TIMEOUT_MS),
      map(() => this.screen.createLoadedAction({ responseStatuses: {} })),
      takeUntil(this.state$.pipe(filter(({ item }) => !!item?.responseStatuses))),
    );
  }

  /** Emits when another question is loaded, and each time the staff open the vote on the visible question. */
  private whenQuestionOrVoteOpened(): Observable<unknown> {
    const questionLoaded$ = this.state$.pipe(
      filter((state) => state.status === 'loaded' && !missingQuestion(state)),
      take(1),
      // A tap ends the delay, because the user may be about to vote, and the app doesn't know yet whether they can.
      stagger(),
    );
    return this.livePollGroup().pipe(
      map(visibleQuestionKey),
      distinctUntilChanged(),
      // Skips the first question, because `read` already loads its response status.
      switchMap((_, index) => concat(index > 0 ? questionLoaded$ : EMPTY, this.whenVoteOpened())),
    );
  }

  /**
   * Emits with a delay when the staff have opened the vote. The number of votes must then be reloaded, because people
   * may have registered or received proxy votes since the last load. Unlike in `stagger`, a tap doesn't end the delay,
   * because all attendees tap when a vote opens.
   */
  private whenVoteOpened(): Observable<unknown> {
    return this.livePollGroup().pipe(
      pairwise(),
      filter(([previous, current]) => current.can_answer && !previous.can_answer),
      switchMap(() => timer(staggeredDelay(DELAYS.page))),
    );
  }

  /** Emits when the user has answered the visible question on another device. */
  private whenAnsweredElsewhere(): Observable<unknown> {
    const isPending = ({ poll = NaN }: Partial<PollResponse>) =>
      this.answerQueue.inFlight(answerDraftId(poll, this.state().item?.sessionId)).length > 0;
    return this.messaging.getTopicStream<Partial<PollResponse>>('pollresponse').pipe(
      filter(({ data }) => this.isOwnAnswer(data)),
      stagger(),
      // Looks for pending answers only after the delay, because the message may arrive before the response to this
      // client's own request.
      filter((message) => !isPending(message.data) && changesResponseStatus(this.state(), message)),
    );
  }

  /**
   * Emits when the staff have edited the visible poll. The response status must then be reloaded, because they may have
   * changed who can vote.
   */
  private whenVisiblePollEdited(): Observable<unknown> {
    return this.whenQuestionEdited().pipe(
      filter(({ topic, data }) => topic === 'poll' && data.id === this.state().item?.livePollGroup.object_id),
      stagger(DELAYS.background),
    );
  }

  // Helpers for the question and the response status

  private updateState(data: LivePollData): void {
    this.store.dispatch(this.screen.createLoadedAction(data));
  }

  private livePollGroup(): Observable<LivePollGroup> {
    return this.state$.pipe(
      map(({ item }) => item?.livePollGroup),
      filterNotNull(),
    );
  }

  /** Waits until the live poll is loaded, then reads the data that belongs to it. */
  private readForLivePoll(read: (livePollGroup: LivePollGroup) => Observable<LivePollData>): Observable<Action> {
    return this.livePollGroup().pipe(take(1), switchMap(read), map(this.screen.createLoadedAction));
  }
}

/**
 * Returns the visible question's key if the poll group must be loaded again, because it lacks that question, or because
 * the staff have switched to another group. They can switch to a group before they select one of its questions.
 */
function missingQuestion({ status, item }: LivePollState): string | undefined {
  if (!item?.pollGroup) return undefined;
  const [groupId = item.pollGroup.id] = item.livePollGroup.pollgroups;
  return status === 'loading' || groupId !== item.pollGroup.id ? visibleQuestionKey(item.livePollGroup) : undefined;
}

/**
 * Whether a message about the user's own answer changes their response status. After an answer from this device, the
 * state is already up to date.
 */
function changesResponseStatus(
  { item }: LivePollState,
  { action, data }: TopicMessage<Partial<PollResponse>>,
): boolean {
  if (!item || !data.poll || data.poll !== currentPollId(item.livePollGroup)) return false;
  const { pollResponse, hasSubmittedProxyResponses } = currentResponseStatus(item);
  if (action === RealtimeEventTypeEnum.Delete) return !!pollResponse;
  // A message without `response_obj` is about proxy votes. It changes nothing if they are already marked as submitted.
  return data.response_obj
    ? !isDeepEqual(data.response_obj.response, pollResponse?.response_obj.response)
    : !hasSubmittedProxyResponses;
}

/**
 * Whether a message may be about the poll group or a part of it. Returns `true` for every new question, because the
 * message doesn't say which group the question belongs to.
 */
function mayConcernPollGroup(
  pollGroup: PollGroup | undefined,
  { topic, action, data }: TopicMessage<{ id?: number }>,
): boolean {
  if (!pollGroup || data.id === undefined) return true;
  const { polls, intermissions } = pollGroup;
  const recordsByTopic: Partial<Record<string, ({ id: number } | null)[]>> = {
    pollgroup: [pollGroup],
    poll: polls,
    pollintermission: intermissions,
    ratingpoll: polls.map(({ ratingpoll }) => ratingpoll),
    textpoll: polls.map(({ textpoll }) => textpoll),
    choicepoll: polls.map(({ choicepoll }) => choicepoll),
  };
  const mayBeNew = action === RealtimeEventTypeEnum.Create && topic !== 'pollgroup';
  return mayBeNew || !!recordsByTopic[topic]?.some((record) => record?.id === data.id);
}
