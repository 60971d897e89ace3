import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import type { ApiErrorBody } from '@core/api/http/api.model';
import { RealtimeEventTypeEnum } from '@core/api/models/realtime.model';
import { injectAppName } from '@core/app/current-app-name';
import { injectMessageDrafts } from '@core/data/drafts/message-drafts';
import { matchStoredMessages, type OutgoingMessage } from '@core/data/drafts/outgoing-message';
import { windowRows, type PageWindow } from '@core/data/paging/page-window';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { sendOrFind } from '@core/data/writing/send-or-find';
import { WriteQueue } from '@core/data/writing/write-queue';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { debounceWithMaxWait } from '@core/util/streams/debounce-with-max-wait';
import { stagger } from '@core/util/streams/stagger';
import { Store } from '@ngrx/store';
import { filter, map, merge, partition, type Observable } from 'rxjs';
import { selectParticipant } from './participant.selector';
import { QandaApiService } from './qanda-api.service';
import type { QandaPart } from './qanda-parts';
import type { QandaQuestion, QandaSession, QandaVote } from './qanda.model';
import { mayChangeOrder, hasVoted, isOwnQuestion, isPositionKnown, type QuestionMessage } from './question-rules';

interface CountedVote {
  vote: QandaVote;
  /**
   * True if the vote was stored just now. False if the vote was stored earlier, so the question's count may already
   * include it.
   */
  isNew: boolean;
}

/** A list of questions with live updates. */
interface VisibleQuestionList {
  qanda: () => QandaSession | undefined;
  /** Whether the question with the most votes comes first. Otherwise, the newest question does. */
  isSortedByVotes: () => boolean;
  questionWindow: () => PageWindow<QandaQuestion>;
  /** Updates the list from a realtime message about a question. */
  applyMessage: (message: QuestionMessage) => void;
  applySettings: (qanda: QandaSession) => void;
  /**
   * Emits when the user's own question is stored, or when the list has counted the user's vote. The list is then
   * reloaded, because the later realtime message about that question or vote triggers no reload.
   */
  written$: Observable<unknown>;
  /**
   * Emits when the user scrolls to another page. A delayed reload then starts immediately, because the link to that
   * page may be outdated.
   */
  scrolled$: Observable<unknown>;
}

/** Sends questions and votes, and tracks a Q&A's changes, for the Q&A page and the session's tab. */
@Service()
export class QandaService {
  private readonly api = inject(QandaApiService);
  private readonly appName = injectAppName();
  private readonly realtime = inject(AblyMessagingService);
  private readonly toastService = inject(ToastService);
  /** The question that the user is typing, for each Q&A. */
  readonly drafts = injectMessageDrafts('questions');
  /** Queues the questions and votes of the Q&A page and the session's tab. */
  readonly writes = new WriteQueue();
  readonly participant = inject(Store).selectSignal(selectParticipant);

  /** Sends a question that `startSending` has returned. Emits the stored question if the response contains it. */
  ask(qandaId: number, question: OutgoingMessage): Observable<QandaQuestion | undefined> {
    const { personId, anonymousToken } = this.participant();
    const author = personId === undefined ? { anonymous_id: anonymousToken } : { asked_by: personId };
    const body = { qanda: qandaId, text: question.text, ...author };
    const findQuestion$ = this.api
      .getQandaInitialCursorPagination(this.appName(), qandaId, '-created')
      .pipe(map(({ results }) => this.drafts.findCopy(qandaId, question, this.ownQuestions(results))));
    return this.drafts
      .deliver(qandaId, question, this.api.submitQuestion(this.appName(), qandaId, body), findQuestion$)
      .pipe(map((stored) => (stored?.id ? stored : undefined)));
  }

  /**
   * If the request fails, checks whether the server has the vote anyway. The response may have been lost, and the
   * server would reject a second vote.
   */
  vote(qandaId: number, questionId: number): Observable<CountedVote> {
    const participant = this.participant();
    const { personId, anonymousToken } = participant;
    const voter = personId === undefined ? { anonymous_id: anonymousToken } : { person: personId };
    const vote$ = this.api
      .submitVote(this.appName(), qandaId, questionId, voter)
      .pipe(map((vote) => ({ vote, isNew: true })));
    const findVote$ = this.api.getQandaVotes(this.appName(), anonymousToken).pipe(
      map((votes) => votes.find((vote) => hasVoted({ id: questionId }, [vote], participant))),
      map((vote) => vote && { vote, isNew: false }),
    );
    return sendOrFind(vote$, findVote$, () => true);
  }

  /**
   * Shows that a question or a vote has failed. Includes the server's reason, if any, for example that questions are
   * paused.
   */
  readonly reportFailure = (error: unknown): void => {
    const detail = error instanceof HttpErrorResponse && (error.error as ApiErrorBody | null)?.detail;
    this.toastService.errorUnlessShown(error, detail && typeof detail === 'string' ? detail : undefined);
  };

  /** Clears the field, and returns the questions to send: those that failed before, and the field's text. */
  startSending(qandaId: number, questions: readonly QandaQuestion[]): readonly OutgoingMessage[] {
    return this.drafts.startSending(qandaId, Math.max(0, ...questions.map(({ id }) => id)));
  }

  /**
   * Returns the pending questions, except questions that the list already contains. A reload may return a question
   * while the request that sent the question is still pending.
   */
  inFlight(qandaId: number, questions: readonly QandaQuestion[]): readonly OutgoingMessage[] {
    const sending = this.drafts.inFlight(qandaId);
    const stored = matchStoredMessages(sending, this.ownQuestions(questions));
    return sending.filter(({ id }) => !stored.has(id));
  }

  removeStoredDrafts(qandaId: number, questions: readonly QandaQuestion[]): void {
    this.drafts.removeStored(qandaId, this.ownQuestions(questions));
  }

  /** Applies realtime messages to the visible list, and emits the part of the Q&A that has to be reloaded. */
  changedParts(qandaId: number, list: VisibleQuestionList): Observable<QandaPart> {
    const isModerated = () => !!list.qanda()?.is_moderated;
    const rows = () => windowRows(list.questionWindow(), ({ id }) => id);
    const orderChanged$ = this.realtime.getTopicStream<QandaQuestion>('qandaquestion').pipe(
      filter(({ data }) => data.qanda === qandaId),
      filter((message) => {
        const hasNewOrder = mayChangeOrder(message, rows(), this.participant(), isModerated());
        this.removeStoredDrafts(qandaId, [message.data]);
        list.applyMessage(message);
        return hasNewOrder && (list.isSortedByVotes() || !isPositionKnown(message, list.questionWindow()));
      }),
    );
    const [changed$, unavailable$] = partition(
      this.realtime.getTopicStream<QandaSession>('qandasession').pipe(filter(({ data }) => data.id === qandaId)),
      ({ action }) => !!list.qanda() && action !== RealtimeEventTypeEnum.Delete,
    );
    const moderationEnded$ = changed$.pipe(
      filter(({ data }) => {
        const wasModerated = isModerated();
        list.applySettings({ ...list.qanda(), ...data });
        // When moderation ends, reloads the list, because questions that awaited approval might not be loaded yet.
        return wasModerated && !isModerated();
      }),
    );
    return merge(
      merge(orderChanged$, list.written$, moderationEnded$).pipe(
        debounceWithMaxWait(() => Math.max(1, list.questionWindow().pages.length), list.scrolled$),
        map(() => 'questions' as const),
      ),
      unavailable$.pipe(
        stagger(),
        map(() => 'settings' as const),
      ),
    );
  }

  private ownQuestions(questions: readonly QandaQuestion[]): QandaQuestion[] {
    return questions.filter((question) => isOwnQuestion(question, this.participant()));
  }
}
