import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service, signal } from '@angular/core';
import type { ApiErrorBody } from '@core/api/api.model';
import { injectAppName } from '@core/app-core/current-app-name';
import { injectMessageDrafts } from '@core/drafts/message-drafts';
import { findStored, type OutgoingMessage } from '@core/drafts/outgoing-message';
import { ToastService } from '@core/notifications/toast.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { unlessStored } from '@core/writing/answered';
import { WriteQueue } from '@core/writing/write-queue';
import { Store } from '@ngrx/store';
import { filter, finalize, map, merge, mergeMap, type Observable } from 'rxjs';
import { selectParticipant } from './participant.selector';
import { QandaApiService } from './qanda-api.service';
import type { QandaPart } from './qanda-parts';
import type { QandaQuestion, QandaSession, QandaVote } from './qanda.model';
import { callsForRefresh, hasVoted, isOwnQuestion } from './question-rules';

interface CountedVote {
  vote: QandaVote;
  /** Whether the server has counted the vote only now. If not, the question's count may include it already. */
  isNew: boolean;
}

/** Taking part in a Q&A, be it on its own page or beside a session. */
@Service()
export class QandaService {
  private readonly api = inject(QandaApiService);
  private readonly appName = injectAppName();
  private readonly realtime = inject(AblyMessagingService);
  private readonly toastService = inject(ToastService);
  /** The votes of each question, as its last message told. A page that is read meanwhile may hold fewer. */
  private readonly counts = signal<Readonly<Record<number, number>>>({});
  /** The question that the user is typing, for each Q&A. */
  readonly drafts = injectMessageDrafts('questions');
  /** Questions and votes, from wherever they are sent. */
  readonly writes = new WriteQueue();
  readonly participant = inject(Store).selectSignal(selectParticipant);

  /** Sends a question that `takeQuestions` has taken out of the field. `onAsked` makes the result, and may be called late. */
  ask<Result>(
    qandaId: number,
    question: OutgoingMessage,
    onAsked: (stored: QandaQuestion) => Result,
  ): Observable<Result> {
    const { personId, anonymousToken } = this.participant();
    const asker = personId === undefined ? { anonymous_id: anonymousToken } : { asked_by: personId };
    const body = { qanda: qandaId, text: question.text, ...asker };
    const findAsked$ = this.api
      .getQandaInitialCursorPagination(this.appName(), qandaId, '-created')
      .pipe(map(({ results }) => this.drafts.findCopy(qandaId, question, this.ownAmong(results))));
    return this.drafts.deliver(
      qandaId,
      question,
      this.api.submitQuestion(this.appName(), qandaId, body),
      findAsked$,
      onAsked,
    );
  }

  /**
   * A vote may count although its answer was lost, and then the server refuses the next tap. So before a failure is
   * told, this looks whether there is a vote.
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
    return unlessStored(vote$, findVote$, () => true);
  }

  /** Tells that a question or a vote has failed. The server may say why, for instance that questions are paused. */
  readonly tellFailure = (error: unknown): void => {
    const detail = error instanceof HttpErrorResponse && (error.error as ApiErrorBody | null)?.detail;
    this.toastService.errorUnlessAnnounced(error, detail && typeof detail === 'string' ? detail : undefined);
  };

  /** Takes what has been written out of its field. */
  takeQuestions(qandaId: number, held: readonly QandaQuestion[]): readonly OutgoingMessage[] {
    return this.drafts.send(qandaId, Math.max(0, ...held.map(({ id }) => id)));
  }

  /** What is on its way, but for what is held already: news of other questions may have brought it before its answer. */
  onTheirWay(qandaId: number, held: readonly QandaQuestion[]): readonly OutgoingMessage[] {
    const sending = this.drafts.onTheirWay(qandaId);
    const stored = findStored(sending, this.ownAmong(held));
    return sending.filter(({ id }) => !stored.has(id));
  }

  /** Adds the votes that came since the question was read. */
  countVotes(question: QandaQuestion): QandaQuestion {
    return { ...question, num_votes: Math.max(question.num_votes, this.counts()[question.id] ?? 0) };
  }

  settleDrafts(qandaId: number, held: readonly QandaQuestion[]): void {
    this.drafts.settle(qandaId, this.ownAmong(held));
  }

  /**
   * Emits the part of the Q&A that others have changed, unless the change makes no difference to the held questions.
   */
  changedParts(
    qandaId: number,
    held: () => readonly QandaQuestion[],
    isModerated: () => boolean | undefined,
  ): Observable<QandaPart> {
    return merge(
      this.realtime.getTopicStream<QandaQuestion>('qandaquestion').pipe(
        filter(({ data }) => data.qanda === qandaId),
        filter((message) => {
          const { id, num_votes } = message.data;
          const counts = this.counts();
          this.counts.set({ ...counts, [id]: num_votes });
          // A page may count votes whose messages are still to come, so each message is compared with the one before.
          const known = held().map((question) => ({
            ...question,
            num_votes: counts[question.id] ?? question.num_votes,
          }));
          return this.isAwaiting(qandaId) || callsForRefresh(message, known, this.participant(), isModerated());
        }),
        map(() => 'questions' as const),
        // From now on, no message tells of votes that are taken back.
        finalize(() => this.counts.set({})),
      ),
      this.realtime.getTopicStream<QandaSession>('qandasession').pipe(
        filter(({ data }) => data.id === qandaId),
        // Without moderation, what waited for approval is to be seen, and may not be held.
        mergeMap(({ data }): QandaPart[] =>
          isModerated() && !data.is_moderated ? ['settings', 'questions'] : ['settings'],
        ),
      ),
    );
  }

  /** Whether a question without an answer has come back. Then news of the user's own may be about that one. */
  private isAwaiting(qandaId: number): boolean {
    return this.drafts.returned(qandaId).length > 0;
  }

  private ownAmong(questions: readonly QandaQuestion[]): QandaQuestion[] {
    return questions.filter((question) => isOwnQuestion(question, this.participant()));
  }
}
