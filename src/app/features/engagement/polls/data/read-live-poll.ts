import { inject, type Signal } from '@angular/core';
import { RealtimeEventTypeEnum, type TopicMessage } from '@core/api/models/realtime.model';
import type { Read } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { untilTurn, DELAYS } from '@core/util/streams/delays';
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

interface LivePollScreen extends Pick<Read<OpenLivePoll>, 'on' | 'until' | 'failure' | 'suppressErrorToast'> {
  selectState: (state: object) => LivePollState;
  /** The session that the user's answers belong to. */
  sessionId: () => number | null;
  /** Puts what has come in the place of what is on show. */
  loaded: (data: LivePollData) => Action;
}

/** After this, the first question is shown without the user's standing. */
const TIMEOUT_MS = 5000;
const QUESTION_TOPICS = ['pollgroup', 'poll', 'pollintermission', 'ratingpoll', 'textpoll', 'choicepoll'];

/**
 * The body of an effect that keeps a live poll up to date. All clients get its messages at once, so the requests that
 * follow from them are staggered.
 */
export function readLivePoll(screen: LivePollScreen): Observable<Action> {
  return new LivePollReader(screen).follow();
}

/**
 * Reads the visible question and the user's standing on it, and reloads each of them after changes. The standing is the
 * user's earlier answer, and how many votes they have.
 */
class LivePollReader {
  private readonly answers = inject(PollAnswerQueue);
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
    return merge(this.followQuestion(), this.followStanding());
  }

  private followQuestion(): Observable<Action> {
    return readLive({
      ...this.screen,
      changes: ({ livePollGroupId }) =>
        merge(
          this.livePollChanged(livePollGroupId).pipe(map(() => 'all')),
          merge(this.questionEdited(), this.questionMissing()).pipe(
            stagger(),
            map(() => 'questions'),
          ),
        ),
      read: ({ livePollGroupId }) => this.readAll(livePollGroupId),
      // After missed messages, the visible group may have been deleted.
      reload: ({ livePollGroupId }, _, changes) =>
        changes.length > 0 && !changes.includes('all') ? this.readQuestions() : this.readAll(livePollGroupId),
    });
  }

  /** The live poll names the visible question, and the group that has it. */
  private readAll(livePollGroupId: number): Observable<Action> {
    return this.livePoll.load(livePollGroupId).pipe(
      // A message that arrives during the request is newer than the response.
      withLatestFrom(this.livePollMessages(livePollGroupId).pipe(startWith(null))),
      tap(([response, message]) =>
        this.show({ livePollGroup: { ...response, ...message }, sessionId: this.screen.sessionId() }),
      ),
      switchMap(() => this.readQuestions()),
    );
  }

  private readQuestions(): Observable<Action> {
    return this.readOnce((livePollGroup) => this.livePoll.loadQuestions(livePollGroup));
  }

  /** Shows what a message contains. Emits if the live poll has to be read as well. */
  private livePollChanged(livePollGroupId: number): Observable<unknown> {
    return this.livePollMessages(livePollGroupId).pipe(
      tap((message) => {
        const previous = this.state().item?.livePollGroup;
        // A question that the group lacked may exist by now, so it is searched for again.
        if (previous && message) this.show({ livePollGroup: { ...previous, ...message }, searchedFor: undefined });
      }),
      stagger(),
      // A message with the live poll saves the request, unless the first read has failed, which leaves no questions.
      filter((message) => !message || !this.state().item?.pollGroup),
    );
  }

  /** Emits the changed live poll, or `null` if the message doesn't contain it. */
  private livePollMessages(livePollGroupId: number): Observable<Partial<LivePollGroup> | null> {
    return this.messaging.getTopicStream<Partial<LivePollGroup>>('livepollgroup').pipe(
      filter(({ data }) => data.id === livePollGroupId),
      map(({ action, data }) => (action !== RealtimeEventTypeEnum.Delete && 'object_id' in data ? data : null)),
    );
  }

  private questionEdited(): Observable<TopicMessage<{ id?: number }>> {
    return this.messaging
      .getTopicStream<{ id?: number }>(...QUESTION_TOPICS)
      .pipe(filter((message) => concerns(this.state().item?.pollGroup, message)));
  }

  private questionMissing(): Observable<unknown> {
    return this.state$.pipe(map(missingQuestion), distinctUntilChanged(), filter(Boolean));
  }

  private followStanding(): Observable<Action> {
    return readLive({
      ...this.screen,
      changes: () => merge(this.questionReplaced(), this.answeredElsewhere(), this.votersEdited()),
      read: () => merge(this.readStanding(), this.standingOverdue()),
      isReadAtStart: true,
      // The question is shown without the standing.
      failure: () => this.screen.loaded({ responseStatuses: {} }),
      suppressErrorToast: true,
    });
  }

  private readStanding(): Observable<Action> {
    return this.readOnce((livePollGroup) => this.livePoll.loadStanding(livePollGroup, this.screen.sessionId()));
  }

  /** Shows the first question if the standing takes too long. */
  private standingOverdue(): Observable<Action> {
    return this.state$.pipe(
      filter(awaitsStanding),
      take(1),
      delay(TIMEOUT_MS),
      map(() => this.screen.loaded({ responseStatuses: {} })),
      takeUntil(this.state$.pipe(filter(({ item }) => !!item?.responseStatuses))),
    );
  }

  /** Emits when the next question is loaded, and then each time the staff open the vote on it. */
  private questionReplaced(): Observable<unknown> {
    const loaded$ = this.state$.pipe(
      filter((state) => state.status === 'loaded' && !missingQuestion(state)),
      take(1),
      // A tap ends this delay, because it is not known yet who can vote on the question.
      stagger(),
    );
    return this.livePollGroup().pipe(
      map(nameOfShown),
      distinctUntilChanged(),
      switchMap((_, index) => concat(index > 0 ? loaded$ : EMPTY, this.voteOpened())),
    );
  }

  /**
   * Emits after the staff have opened the vote, as people may have registered or been given a proxy since. Unlike
   * `stagger`, this delay doesn't end with a tap, because all attendees tap then.
   */
  private voteOpened(): Observable<unknown> {
    return this.livePollGroup().pipe(
      pairwise(),
      filter(([previous, current]) => current.can_answer && !previous.can_answer),
      switchMap(() => timer(untilTurn(DELAYS.everybody))),
    );
  }

  private answeredElsewhere(): Observable<unknown> {
    const isPending = ({ poll = NaN }: Partial<PollResponse>) =>
      this.answers.inFlight(answerDraftId(poll, this.state().item?.sessionId)).length > 0;
    return this.messaging.getTopicStream<Partial<PollResponse>>('pollresponse').pipe(
      filter(({ data }) => this.isOwnAnswer(data)),
      stagger(),
      // Checked after the delay: the message can arrive before the response to this client's own request.
      filter((message) => !isPending(message.data) && isNews(this.state(), message)),
    );
  }

  /** Whoever edits the visible question may have changed who can vote on it. */
  private votersEdited(): Observable<unknown> {
    return this.questionEdited().pipe(
      filter(({ topic, data }) => topic === 'poll' && data.id === this.state().item?.livePollGroup.object_id),
      stagger(DELAYS.aside),
    );
  }

  private show(data: LivePollData): void {
    this.store.dispatch(this.screen.loaded(data));
  }

  private livePollGroup(): Observable<LivePollGroup> {
    return this.state$.pipe(
      map(({ item }) => item?.livePollGroup),
      filterNotNull(),
    );
  }

  /** Waits for the live poll, which names what to read. */
  private readOnce(read: (livePollGroup: LivePollGroup) => Observable<LivePollData>): Observable<Action> {
    return this.livePollGroup().pipe(take(1), switchMap(read), map(this.screen.loaded));
  }
}

/**
 * Names the visible question if the loaded group lacks it, or is not the visible group. The staff can show a group before
 * any of its questions.
 */
function missingQuestion({ status, item }: LivePollState): string | undefined {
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
