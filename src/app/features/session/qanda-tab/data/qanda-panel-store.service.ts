import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectAppName } from '@core/app-core/current-app-name';
import type { LoadStatus } from '@core/loading/load-status';
import { ToastService } from '@core/notifications/toast.service';
import { openWindow, pageArrived, pageBeyond, scrollFailed, scrollStarted, windowRows } from '@core/paging/page-window';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { QandaApiService } from '@features/engagement/qanda/data/qanda-api.service';
import type {
  QandaQuestion,
  QandaQuestionBundle,
  QandaSession,
  QandaVote,
} from '@features/engagement/qanda/data/qanda.model';
import { QandaService } from '@features/engagement/qanda/data/qanda.service';
import { hasVoted, isOwnQuestion } from '@features/engagement/qanda/data/question-rules';
import { reloadStaleParts, type QandaPart } from '@features/engagement/qanda/data/reload-stale-parts';
import { rereadPages } from '@features/engagement/qanda/data/reread-pages';
import {
  catchError,
  EMPTY,
  exhaustMap,
  forkJoin,
  map,
  merge,
  onErrorResumeNextWith,
  ReplaySubject,
  Subject,
  tap,
  type Observable,
} from 'rxjs';

/** One panel's Q&A. It lists every question of every page that it has loaded, and leaves the rules to the server. */
@Injectable()
export class QandaPanelStoreService {
  private readonly api = inject(QandaApiService);
  private readonly appName = injectAppName();
  private readonly destroyRef = inject(DestroyRef);
  private readonly qandaService = inject(QandaService);
  private readonly toastService = inject(ToastService);

  private readonly asked = new Subject<void>();
  private readonly bottomReached = new Subject<void>();
  private readonly loaded = new ReplaySubject<void>(1);
  private readonly votesCast = new Subject<number>();
  private readonly state = {
    status: signal<LoadStatus>('loading'),
    qanda: signal<QandaSession | undefined>(undefined),
    votes: signal<QandaVote[]>([]),
    window: signal(openWindow<QandaQuestion>()),
  };
  private readonly questions = computed(() => windowRows(this.state.window(), ({ id }) => id));
  private qandaId = NaN;

  readonly status = this.state.status.asReadonly();
  readonly qanda = this.state.qanda.asReadonly();
  readonly window = this.state.window.asReadonly();
  /** A question has failed, and its text is back among the drafts. */
  readonly refused = new Subject<void>();

  /** Here, what was done on this device before logging in also counts as the user's own. */
  readonly bundles = computed(() => {
    const { personId, anonymousToken } = this.qandaService.participant();
    const selves = [{ personId }, { anonymousToken }];
    return this.questions().map((question): QandaQuestionBundle => ({
      question,
      isUsersQuestion: selves.some((self) => isOwnQuestion(question, self)),
      userHasVoted: selves.some((self) => hasVoted(question, this.state.votes(), self)),
    }));
  });

  initialise(qandaId: number): void {
    this.qandaId = qandaId;
    const questionChanges$ = merge(this.asked, this.qandaService.validQuestionUpdateStream(qandaId, this.questions));
    const staleParts$ = merge(
      questionChanges$.pipe(map((): QandaPart => 'questions')),
      this.qandaService.validSessionUpdateStream(qandaId).pipe(map((): QandaPart => 'settings')),
    );
    merge(
      this.load(),
      this.bottomReached.pipe(exhaustMap(() => this.fetchNextPage())),
      staleParts$.pipe(
        reloadStaleParts(this.loaded, { questions: () => this.refreshPages(), settings: () => this.refreshQanda() }),
      ),
    )
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe();

    // Writes are not tied to the panel's life.
    const castVote = (questionId: number) => this.qandaService.vote(qandaId, questionId).pipe(onErrorResumeNextWith());
    this.votesCast
      .pipe(exhaustMapBy((questionId) => questionId, castVote))
      .subscribe((vote) => this.state.votes.update((votes) => [...votes, vote]));
  }

  nextPage(): void {
    this.bottomReached.next();
  }

  submitQuestion(text: string): void {
    this.qandaService
      .ask(this.qandaId, text)
      .subscribe({ next: () => this.asked.next(), error: () => this.refused.next() });
  }

  submitQuestionVote(questionId: number): void {
    this.votesCast.next(questionId);
  }

  private load(): Observable<unknown> {
    return forkJoin([
      this.api.getQanda(this.appName(), this.qandaId),
      this.api.getQandaVotes(this.appName(), this.qandaService.participant().anonymousToken),
      this.fetchPage(),
    ]).pipe(
      tap(([qanda, votes, page]) => {
        this.state.qanda.set(qanda);
        this.state.votes.set(votes);
        this.state.window.set(openWindow(page));
        this.state.status.set('loaded');
        this.loaded.next();
      }),
      catchError((error: unknown) => {
        this.state.status.set('failed');
        this.toastService.errorUnlessAnnounced(error);
        return EMPTY;
      }),
    );
  }

  private fetchNextPage(): Observable<unknown> {
    const { url } = pageBeyond(this.window(), 'bottom');
    if (!url) return EMPTY;
    this.state.window.update((held) => scrollStarted(held, 'bottom'));
    return this.fetchPage(url).pipe(
      tap((page) => this.state.window.update((held) => pageArrived(held, page, Infinity))),
      catchError((error: unknown) => {
        this.state.window.update(scrollFailed);
        this.toastService.errorUnlessAnnounced(error);
        return EMPTY;
      }),
    );
  }

  // Nobody asked for a refresh, so one that fails only leaves what is shown until the next.

  private refreshPages(): Observable<unknown> {
    const count = this.window().pages.length;
    return rereadPages(this.fetchPage(), count, (link) => this.fetchPage(link)).pipe(
      tap((pages) => this.state.window.update((held) => ({ ...held, pages: [...pages, ...held.pages.slice(count)] }))),
      onErrorResumeNextWith(),
    );
  }

  private refreshQanda(): Observable<unknown> {
    return this.api.getQanda(this.appName(), this.qandaId).pipe(
      tap((qanda) => this.state.qanda.set(qanda)),
      onErrorResumeNextWith(),
    );
  }

  private fetchPage(link = '') {
    const cursor = new URLSearchParams(link.split('?')[1]).get('cursor');
    return this.api.getQandaQuestions(this.appName(), this.qandaId, cursor);
  }
}
