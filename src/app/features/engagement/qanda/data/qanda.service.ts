import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ApiErrorBody } from '@core/api/api.model';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { ToastService } from '@core/notifications/toast.service';
import { AblyMessagingService } from '@core/realtime/ably-messaging.service';
import { Store } from '@ngrx/store';
import { filter, tap, type Observable } from 'rxjs';
import { selectParticipant } from './participant.selector';
import { QandaApiService } from './qanda-api.service';
import type { QandaQuestion, QandaSession, QandaVote } from './qanda.model';
import { callsForRefresh } from './question-rules';

/** Taking part in a Q&A, be it on its own page or beside a session. */
@Service()
export class QandaService {
  private readonly api = inject(QandaApiService);
  private readonly appName = injectAppName();
  private readonly login = inject(CurrentLoginService);
  private readonly realtime = inject(AblyMessagingService);
  private readonly toastService = inject(ToastService);
  /** Text that did not reach the server, by Q&A. It outlives the field that it was typed in. */
  private readonly drafts = new Map<number, string>();

  readonly participant = inject(Store).selectSignal(selectParticipant);

  constructor() {
    inject(AuthenticationFacadeService)
      .loginEnded$.pipe(takeUntilDestroyed())
      .subscribe(() => this.drafts.clear());
  }

  /** Tells the user the outcome. A question that fails becomes a draft. */
  ask(qandaId: number, text: string): Observable<unknown> {
    const { personId, anonymousToken } = this.participant();
    const asker = personId === undefined ? { anonymous_id: anonymousToken } : { asked_by: personId };
    const isSameLogin = this.login.mark();
    return this.api.submitQuestion(this.appName(), qandaId, { qanda: qandaId, text, ...asker }).pipe(
      tap({
        next: () => this.toastService.success('QANDA_SUBMITTING_QUESTION_SUCCESS'),
        error: (error: unknown) => {
          if (isSameLogin()) this.keepDraft(qandaId, text);
          this.tellFailure(error);
        },
      }),
    );
  }

  /** Tells the user of a failure. */
  vote(qandaId: number, questionId: number): Observable<QandaVote> {
    const { personId, anonymousToken } = this.participant();
    const voter = personId === undefined ? { anonymous_id: anonymousToken } : { person: personId };
    return this.api
      .submitVote(this.appName(), qandaId, questionId, voter)
      .pipe(tap({ error: (error: unknown) => this.tellFailure(error) }));
  }

  /** Goes after any draft that is already kept. */
  keepDraft(qandaId: number, text: string): void {
    this.drafts.set(qandaId, [this.drafts.get(qandaId), text].filter(Boolean).join('\n'));
  }

  takeDraft(qandaId: number): string {
    const text = this.drafts.get(qandaId) ?? '';
    this.drafts.delete(qandaId);
    return text;
  }

  validQuestionUpdateStream(qandaId: number, held: () => readonly QandaQuestion[]): Observable<unknown> {
    return this.realtime
      .getTopicStream<QandaQuestion>('qandaquestion')
      .pipe(
        filter((message) => message.data.qanda === qandaId && callsForRefresh(message, held(), this.participant())),
      );
  }

  validSessionUpdateStream(qandaId: number): Observable<unknown> {
    return this.realtime.getTopicStream<QandaSession>('qandasession').pipe(filter(({ data }) => data.id === qandaId));
  }

  private tellFailure(error: unknown): void {
    const detail = error instanceof HttpErrorResponse && (error.error as ApiErrorBody | null)?.detail;
    this.toastService.errorUnlessAnnounced(error, detail && typeof detail === 'string' ? detail : undefined);
  }
}
