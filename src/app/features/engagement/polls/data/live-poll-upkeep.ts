import { inject } from '@angular/core';
import { isDeepEqual } from '@core/collections/is-deep-equal';
import { FailedReads } from '@core/loading/failed-reads.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { RealtimeEventTypeEnum, type TopicMessage } from '@core/realtime/realtime.model';
import { filterNotNull } from '@core/streams/filter-not-null';
import { spreadOut } from '@core/streams/spread-out';
import { WAITS } from '@core/streams/waits';
import { Store, type Action } from '@ngrx/store';
import { BehaviorSubject, EMPTY, filter, map, merge, mergeMap, switchMap, tap, type Observable } from 'rxjs';
import {
  currentIntermission,
  currentPollId,
  currentPollItem,
  type LivePollData,
  type LivePollGroupItem,
  type LivePollState,
  type PollStanding,
} from './live-poll';
import { LivePollService } from './live-poll.service';
import { injectIsOwnAnswer } from './own-answer';
import type { LivePollGroup, PollResponse } from './poll.model';

/** What has to be asked for: all, the questions, or where the user stands on the question with that id. */
type Part = 'all' | 'questions' | number;

interface LivePollOnShow {
  state: () => LivePollState;
  /** The session that the user's answers belong to. */
  sessionId: () => number | null;
  /** Puts what has come in the place of what is on show. */
  loaded: (data: LivePollData) => Action;
}

const QUESTION_TOPICS = ['pollgroup', 'poll', 'pollintermission', 'ratingpoll', 'textpoll', 'choicepoll'];
/**
 * So often in a row the server is asked where the user stands, if it refuses to say. After that, only a network that is
 * back is a reason to ask.
 */
const MOST_TRIES = 4;

/**
 * For `readLive`: follows a live poll. Its messages say which question is on show, and the phone holds them all. So
 * only what it does not know is asked for, and each phone of a full hall does so at a moment of its own.
 */
export function injectLivePollUpkeep({ state, sessionId, loaded }: LivePollOnShow) {
  const failedReads = inject(FailedReads);
  const isOwnAnswer = injectIsOwnAnswer();
  const livePoll = inject(LivePollService);
  const messaging = inject(AblyMessagingService);
  const store = inject(Store);
  /** How often in a row the user's standing could not be found out. */
  const losses = new BehaviorSubject(0);
  /** What has been heard since the poll was last asked for, and so is newer than the answer. */
  let heard: Partial<LivePollGroup> = {};

  const shownPollId = () => {
    const { item } = state();
    return item && currentPollId(item.livePollGroup);
  };
  const count = (standing?: PollStanding) => losses.next(!standing || isKnown(standing) ? 0 : losses.value + 1);

  function load(livePollGroupId: number, knownPollId?: number | null): Observable<Action> {
    heard = {};
    return livePoll.load(livePollGroupId, sessionId(), knownPollId).pipe(
      tap(({ standings }) => count(Object.values(standings)[0])),
      map((data) => loaded({ ...data, livePollGroup: { ...data.livePollGroup, ...heard } })),
    );
  }

  function loadPart(part: Part): Observable<Action> {
    const { item } = state();
    if (!item || part === 'all') return EMPTY;
    if (part === 'questions')
      return livePoll.loadQuestions(item.livePollGroup).pipe(map((pollGroup) => loaded({ pollGroup })));
    return livePoll.loadStanding(part, sessionId()).pipe(
      tap(count),
      map((standing) => loaded({ standings: { [part]: standing } })),
    );
  }

  function take({ action, data }: TopicMessage<Partial<LivePollGroup>>): void {
    if (action === RealtimeEventTypeEnum.Delete) return;
    heard = { ...heard, ...data };
    const held = state().item?.livePollGroup;
    const livePollGroup = held && { ...held, ...data };
    if (!livePollGroup || isDeepEqual(livePollGroup, held)) return;
    losses.next(0);
    store.dispatch(loaded({ livePollGroup }));
  }

  /** This phone knows the answers that it has sent itself. */
  function isNews({ action, data: { poll = NaN, response_obj } }: TopicMessage<Partial<PollResponse>>): boolean {
    const { item, submitting } = state();
    const standing = item?.standings[poll];
    if (!standing || submitting.includes(poll)) return false;
    if (action === RealtimeEventTypeEnum.Delete) return !!standing.pollResponse;
    return response_obj
      ? !isDeepEqual(response_obj.response, standing.pollResponse?.response_obj.response)
      : !standing.hasSubmittedProxyResponses;
  }

  function changes({ livePollGroupId }: { livePollGroupId: number }): Observable<Part> {
    const edited$ = messaging
      .getTopicStream<{ id?: number }>(...QUESTION_TOPICS)
      .pipe(filter((message) => concerns(state().item, message)));
    return merge(
      messaging.getTopicStream<Partial<LivePollGroup>>('livepollgroup').pipe(
        filter(({ data }) => data.id === livePollGroupId),
        tap(take),
        spreadOut(),
        mergeMap(({ action, data }) =>
          action !== RealtimeEventTypeEnum.Delete && 'object_id' in data
            ? missingParts(state().item)
            : ['all' as const],
        ),
      ),
      edited$.pipe(
        spreadOut(),
        map(() => (state().item ? 'questions' : 'all')),
      ),
      // Whoever saves a question may have changed who votes on it.
      edited$.pipe(
        filter(({ topic, data }) => topic === 'poll' && [undefined, shownPollId()].includes(data.id)),
        spreadOut(WAITS.aside),
        map(shownPollId),
        filterNotNull(),
      ),
      messaging.getTopicStream<Partial<PollResponse>>('pollresponse').pipe(
        filter(({ data }) => isOwnAnswer(data)),
        spreadOut(),
        mergeMap((message) => (message.data.poll && isNews(message) ? [message.data.poll] : [])),
      ),
      losses.pipe(
        switchMap((tries) => {
          if (tries === 0) return EMPTY;
          return tries < MOST_TRIES ? failedReads.nextTry(undefined, tries) : failedReads.tryAgain$;
        }),
        mergeMap(() => missingParts(state().item)),
      ),
    );
  }

  return {
    changes,
    read: ({ livePollGroupId }: { livePollGroupId: number }) => {
      losses.next(0);
      return load(livePollGroupId);
    },
    reload: ({ livePollGroupId }: { livePollGroupId: number }, _: string, parts: Part[], isJustRead: boolean) => {
      const stale = new Set(parts);
      if (stale.size > 0 && !stale.has('all')) return merge(...[...stale].map((part) => loadPart(part)));
      const { item } = state();
      const isKnown = item && stale.size === 0 && isJustRead && missingParts(item).length === 0;
      return load(livePollGroupId, isKnown ? currentPollId(item.livePollGroup) : undefined);
    },
  };
}

function isKnown(standing: PollStanding): boolean {
  const { pollResponse, allowedNumberOfResponses, hasSubmittedProxyResponses } = standing;
  return ![pollResponse, allowedNumberOfResponses, hasSubmittedProxyResponses].includes(undefined);
}

/** What the phone does not know of the question on show. */
function missingParts(item: LivePollGroupItem | null): Part[] {
  if (!item) return ['all'];
  const { livePollGroup, pollGroup, standings } = item;
  const pollId = currentPollId(livePollGroup);
  const isHeld = livePollGroup.pollgroups[0] === pollGroup.id && (currentPollItem(item) ?? currentIntermission(item));
  return [
    ...(isHeld || !livePollGroup.object_id ? [] : ['questions' as const]),
    ...(!pollId || isKnown(standings[pollId] ?? {}) ? [] : [pollId]),
  ];
}

/** Whether a message is about one of the poll's questions. Nobody knows to which group a new one belongs. */
function concerns(item: LivePollGroupItem | null, { topic, action, data }: TopicMessage<{ id?: number }>): boolean {
  if (!item || data.id === undefined) return true;
  const { polls, intermissions } = item.pollGroup;
  const held: Partial<Record<string, ({ id: number } | null)[]>> = {
    pollgroup: [item.pollGroup],
    poll: polls,
    pollintermission: intermissions,
    ratingpoll: polls.map(({ ratingpoll }) => ratingpoll),
    textpoll: polls.map(({ textpoll }) => textpoll),
    choicepoll: polls.map(({ choicepoll }) => choicepoll),
  };
  const mayBeNew = action === RealtimeEventTypeEnum.Create && topic !== 'pollgroup';
  return mayBeNew || !!held[topic]?.some((record) => record?.id === data.id);
}
