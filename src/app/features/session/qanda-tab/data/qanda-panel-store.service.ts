import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { injectAppName } from '@core/app/current-app-name';
import { LiveReader } from '@core/data/loading/live-reader.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import {
  hasMorePages,
  isPageLoading,
  createPageWindow,
  withLoadedPage,
  withReloadedPages,
  withAddedRow,
  withFailedPage,
  withRequestedPage,
  windowRows,
  type PageWindow,
} from '@core/data/paging/page-window';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { QandaApiService } from '@features/engagement/qanda/data/qanda-api.service';
import { reloadParts, type QandaPart } from '@features/engagement/qanda/data/qanda-parts';
import type {
  QandaQuestion,
  QandaQuestionBundle,
  QandaSession,
  QandaVote,
} from '@features/engagement/qanda/data/qanda.model';
import { QandaService } from '@features/engagement/qanda/data/qanda.service';
import {
  hasVoted,
  isSortedByVotes,
  isOwnQuestion,
  isQuestionVisible,
  applyQuestionMessage,
} from '@features/engagement/qanda/data/question-rules';
import { readAdjacentPage, reloadPages } from '@features/engagement/qanda/data/reload-pages';
import { defer, forkJoin, map, onErrorResumeNextWith, Subject, switchMap, tap, type Observable } from 'rxjs';

/** The state of a session's Q&A tab. Unlike the Q&A page, the tab keeps listing answered questions. */
@Injectable()
export class QandaPanelStoreService {
  private readonly api = inject(QandaApiService);
  private readonly appName = injectAppName();
  private readonly destroyRef = inject(DestroyRef);
  private readonly readRetry = inject(ReadRetryService);
  private readonly liveReader = inject(LiveReader);
  private readonly qandaService = inject(QandaService);
  private readonly toastService = inject(ToastService);

  private readonly questionSent = new Subject<void>();
  private readonly scrolled = new Subject<void>();
  private readonly state = {
    status: signal<LoadStatus>('loading'),
    qanda: signal<QandaSession | undefined>(undefined),
    votes: signal<QandaVote[]>([]),
    questionWindow: signal(createPageWindow<QandaQuestion>()),
  };
  private readonly questions = computed(() => windowRows(this.state.questionWindow(), ({ id }) => id));
  private qandaId = NaN;

  readonly status = this.state.status.asReadonly();
  readonly qanda = this.state.qanda.asReadonly();
  readonly questionWindow = this.state.questionWindow.asReadonly();
  /**
   * Whether there are more pages. This doesn't depend on the visible questions, because a page may contain only hidden
   * ones.
   */
  readonly hasMore = computed(() => hasMorePages(this.questionWindow(), 'bottom'));

  readonly inFlight = computed(() => this.qandaService.inFlight(this.qandaId, this.questions()));

  /**
   * The visible questions, and whether the user has asked or upvoted each of them. Unlike on the Q&A page, this
   * includes what the user sent anonymously on this device before logging in.
   */
  readonly bundles = computed(() => {
    const qanda = this.qanda();
    if (!qanda) return [];
    const { personId, anonymousToken } = this.qandaService.participant();
    const selves = [{ personId }, { anonymousToken }];
    return this.questions()
      .map((question): QandaQuestionBundle => ({
        question,
        isUsersQuestion: selves.some((self) => isOwnQuestion(question, self)),
        userHasVoted: selves.some((self) => hasVoted(question, this.state.votes(), self)),
      }))
      .filter(({ question, isUsersQuestion }) => isQuestionVisible(question, qanda, isUsersQuestion));
  });

  initialise(qandaId: number): void {
    this.qandaId = qandaId;
    this.liveReader
      .watchRecord<QandaPart, unknown>({
        changes$: this.qandaService.changedParts(qandaId, {
          qanda: this.qanda,
          isSortedByVotes: () => !this.isSortedByDate(),
          questionWindow: this.questionWindow,
          applyMessage: (message) =>
            this.state.questionWindow.update((current) =>
              applyQuestionMessage(current, message, !this.isSortedByDate()),
            ),
          applySettings: (qanda) => this.state.qanda.set(qanda),
          written$: this.questionSent,
          scrolled$: this.scrolled,
        }),
        read: () => this.load(),
        reload: (changed, isJustRead) =>
          reloadParts(changed, {
            questions: () => this.reloadQuestions(isJustRead && changed.length === 0),
            settings: () => this.reloadSettings(),
          }),
        failure: () => this.state.status.set('failed'),
      })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe();
    this.scrolled
      .pipe(
        switchMap(() => this.loadNextPage()),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((change) => this.state.questionWindow.update(change));
  }

  nextPage(): void {
    if (!this.hasMore() || isPageLoading(this.questionWindow())) return;
    this.state.questionWindow.update((current) => withRequestedPage(current, 'bottom'));
    this.scrolled.next();
  }

  /** Sends the draft. */
  submitQuestion(): void {
    for (const question of this.qandaService.startSending(this.qandaId, this.questions())) {
      this.qandaService.writes
        .send({
          record: 'questions',
          enqueue: true,
          send: () => this.qandaService.ask(this.qandaId, question),
          reportFailure: this.qandaService.reportFailure,
        })
        .pipe(onErrorResumeNextWith())
        .subscribe((stored) => {
          if (stored) this.state.questionWindow.update((current) => withAddedRow(current, stored));
          this.toastService.success('QANDA_SUBMITTING_QUESTION_SUCCESS');
          this.questionSent.next();
        });
    }
  }

  submitQuestionVote(questionId: number): void {
    this.qandaService.writes
      .send({
        record: questionId,
        send: () => this.qandaService.vote(this.qandaId, questionId),
        reportFailure: this.qandaService.reportFailure,
      })
      .pipe(onErrorResumeNextWith())
      .subscribe(({ vote }) => this.state.votes.update((votes) => [...votes, vote]));
  }

  /**
   * Whether the questions are sorted by date. The server may use another order here than on the Q&A page, so this
   * checks the questions themselves. Returns `false` for a single question, which doesn't show the order.
   */
  private isSortedByDate(): boolean {
    const times = this.questions().map(({ created }) => Date.parse(created));
    const areInDateOrder = times.length !== 1 && times.every((time, index) => time >= (times[index + 1] ?? 0));
    return areInDateOrder && !isSortedByVotes(this.qanda());
  }

  private load(): Observable<unknown> {
    const loaded$ = forkJoin([
      this.api.getQanda(this.appName(), this.qandaId),
      this.api.getQandaVotes(this.appName(), this.qandaService.participant().anonymousToken),
      this.fetchPage(),
    ]);
    return this.qandaService.writes.readUpToDate(loaded$).pipe(
      tap(([qanda, votes, page]) => {
        this.qandaService.removeStoredDrafts(this.qandaId, page.results);
        this.state.qanda.set(qanda);
        this.state.votes.set(votes);
        this.state.questionWindow.set(createPageWindow(page));
        this.state.status.set('loaded');
      }),
    );
  }

  private loadNextPage(): Observable<(current: PageWindow<QandaQuestion>) => PageWindow<QandaQuestion>> {
    const page$ = defer(() => readAdjacentPage(this.questionWindow, 'bottom', (link) => this.fetchPage(link)));
    return this.readRetry.retryUntilSuccess(
      page$.pipe(map((page) => (current) => withLoadedPage(current, page, Infinity))),
      (error) => {
        this.toastService.errorUnlessShown(error);
        return withFailedPage;
      },
    );
  }

  private reloadQuestions(isJustRead: boolean): Observable<unknown> {
    const fetchPage = (link?: string) => this.fetchPage(link);
    return reloadPages(this.questionWindow, fetchPage, fetchPage, isJustRead).pipe(
      tap((pages) => {
        this.state.questionWindow.update((current) => withReloadedPages(current, pages));
        this.qandaService.removeStoredDrafts(this.qandaId, this.questions());
      }),
    );
  }

  private reloadSettings(): Observable<unknown> {
    return this.api.getQanda(this.appName(), this.qandaId).pipe(tap((qanda) => this.state.qanda.set(qanda)));
  }

  private fetchPage(link = '') {
    const cursor = new URLSearchParams(link.split('?')[1]).get('cursor');
    return this.api.getQandaQuestions(this.appName(), this.qandaId, cursor);
  }
}
