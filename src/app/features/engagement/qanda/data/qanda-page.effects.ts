import { inject, Injectable } from '@angular/core';
import { AnalyticsOptionsService } from '@core/analytics/analytics-options.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { injectAppName } from '@core/app-core/current-app-name';
import { LoginPromptService } from '@core/authentication/login-prompt.service';
import { readLatest } from '@core/loading/read-latest';
import { QandaModel } from '@core/models/api-models';
import { ToastService } from '@core/notifications/toast.service';
import { pageBeyond } from '@core/paging/page-window';
import { exhaustMapBy } from '@core/streams/exhaust-map-by';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  catchError,
  EMPTY,
  filter,
  forkJoin,
  map,
  merge,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { QandaApiService } from './qanda-api.service';
import { QandaApiActions, QandaPageActions } from './qanda.actions';
import type { QandaSession } from './qanda.model';
import { qandaSelectors } from './qanda.selectors';
import { QandaService } from './qanda.service';
import { reloadStaleParts } from './reload-stale-parts';
import { rereadPages } from './reread-pages';

function orderingOf({ display_order }: QandaSession): string {
  return display_order === QandaModel.DisplayOrderEnum.Votes ? '-num_votes,created' : '-created';
}

@Injectable()
export class QandaPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly analyticsOptions = inject(AnalyticsOptionsService);
  private readonly api = inject(QandaApiService);
  private readonly appName = injectAppName();
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly qandaService = inject(QandaService);
  private readonly store = inject(Store);
  private readonly toastService = inject(ToastService);
  private readonly questions = this.store.selectSignal(qandaSelectors.selectAllQuestions);
  private readonly questionWindow = this.store.selectSignal(qandaSelectors.selectQuestionWindow);
  private readonly loaded$ = this.store.select(qandaSelectors.selectPageView).pipe(filter(Boolean));

  readonly listenForUpdates$ = createEffect(() =>
    this.whileOpen((qandaId) =>
      merge(
        this.qandaService
          .validQuestionUpdateStream(qandaId, this.questions)
          .pipe(map(() => QandaPageActions.refreshCurrentPages())),
        this.qandaService
          .validSessionUpdateStream(qandaId)
          .pipe(map(() => QandaPageActions.refreshSession({ qandaId }))),
      ),
    ),
  );

  readonly fetchQandaPageData$ = createEffect(() =>
    readLatest({
      on: [QandaPageActions.enterPage],
      until: [QandaPageActions.leavePage],
      read: ({ qandaId }, appName) =>
        forkJoin({
          qandaSession: this.api.getQanda(appName, qandaId),
          qandaVotes: this.api.getQandaVotes(appName, this.qandaService.participant().anonymousToken),
        }).pipe(
          switchMap((loaded) =>
            this.api
              .getQandaInitialCursorPagination(appName, qandaId, orderingOf(loaded.qandaSession))
              .pipe(map((paginatedResponse) => ({ ...loaded, paginatedResponse }))),
          ),
          map(QandaApiActions.getQandaPageDataSuccess),
        ),
      failure: QandaApiActions.getQandaPageDataFailure,
      quiet: true,
    }),
  );

  readonly fetchQuestions$ = createEffect(() =>
    readLatest({
      on: [QandaPageActions.scrollTo],
      until: [QandaPageActions.enterPage, QandaPageActions.leavePage],
      read: ({ position }) => {
        const { url } = pageBeyond(this.questionWindow(), position);
        return (url ? this.api.getQandaCursorFromUrl(url) : EMPTY).pipe(
          map((paginatedResponse) => QandaApiActions.fetchCursorPageSuccess({ paginatedResponse })),
        );
      },
      failure: QandaApiActions.fetchCursorPageFailure,
    }),
  );

  readonly refresh$ = createEffect(() =>
    this.whileOpen((qandaId) =>
      this.actions$.pipe(
        ofType(QandaPageActions.refreshCurrentPages, QandaPageActions.refreshSession),
        map(({ type }) => (type === QandaPageActions.refreshSession.type ? 'settings' : 'questions')),
        reloadStaleParts(this.loaded$, {
          questions: () => this.rereadHeldPages(),
          settings: () => this.rereadSession(qandaId),
        }),
      ),
    ),
  );

  readonly refreshOnSubmit$ = createEffect(() =>
    this.whileOpen((openId) =>
      this.actions$.pipe(
        ofType(QandaApiActions.submitQuestionSuccess),
        filter(({ qandaId }) => qandaId === openId),
        map(() => QandaPageActions.refreshCurrentPages()),
      ),
    ),
  );

  readonly submitQuestion$ = createEffect(() =>
    this.actions$.pipe(
      ofType(QandaPageActions.submitQuestion),
      mergeMap(({ qandaId, question }) =>
        this.qandaService.ask(qandaId, question).pipe(
          map(() => QandaApiActions.submitQuestionSuccess({ qandaId })),
          catchError((error: unknown) => of(QandaApiActions.submitQuestionFailure({ error }))),
        ),
      ),
    ),
  );

  readonly submitVote$ = createEffect(() =>
    this.actions$.pipe(
      ofType(QandaPageActions.submitVote),
      exhaustMapBy(
        ({ questionId }) => questionId,
        ({ qandaId, questionId }) => {
          const votesBefore = this.questions().find(({ id }) => id === questionId)?.num_votes ?? 0;
          return this.qandaService.vote(qandaId, questionId).pipe(
            tap(() => this.toastService.success('QANDA_QUESTION_UPVOTE_TOAST')),
            map((qandaVote) => QandaApiActions.submitVoteSuccess({ questionId, qandaVote, votesBefore })),
            catchError((error: unknown) => of(QandaApiActions.submitVoteFailure({ error }))),
          );
        },
      ),
    ),
  );

  readonly navigateToLoginPage$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(QandaPageActions.goToLogin),
        tap(() => this.loginPrompt.navigateToLoginWithRedirect()),
      ),
    { dispatch: false },
  );

  readonly sendQandaPageAnalytics$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(QandaPageActions.enterPage),
        tap(({ qandaId }) => this.analytics.emit(this.analyticsOptions.viewPage('qanda', qandaId))),
      ),
    { dispatch: false },
  );

  private whileOpen(follow: (qandaId: number) => Observable<Action>): Observable<Action> {
    const left$ = this.actions$.pipe(ofType(QandaPageActions.leavePage));
    return this.actions$.pipe(
      ofType(QandaPageActions.enterPage),
      switchMap(({ qandaId }) => follow(qandaId).pipe(takeUntil(left$))),
    );
  }

  private rereadSession(qandaId: number): Observable<Action> {
    return this.api.getQanda(this.appName(), qandaId).pipe(
      map((qandaSession) => QandaApiActions.fetchSessionSuccess({ qandaSession })),
      catchError((error: unknown) => of(QandaApiActions.fetchSessionFailure({ error }))),
    );
  }

  private rereadHeldPages(): Observable<Action> {
    const replacing = this.questionWindow().pages.flatMap(({ currentUrl }) => currentUrl ?? []);
    const [firstUrl] = replacing;
    if (!firstUrl) return EMPTY;
    const fetchPage = (url: string) => this.api.getQandaCursorFromUrl(url);
    return rereadPages(fetchPage(firstUrl), replacing.length, fetchPage).pipe(
      map((pages) => QandaApiActions.refreshPagesSuccess({ pages, replacing })),
      catchError((error: unknown) => of(QandaApiActions.refreshPagesFailure({ error }))),
    );
  }
}
