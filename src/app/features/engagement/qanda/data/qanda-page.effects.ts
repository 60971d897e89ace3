import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { readLive } from '@core/data/loading/read-live';
import { write } from '@core/data/writing/write';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { filter, forkJoin, map, switchMap, tap, type Observable } from 'rxjs';
import { QandaApiService } from './qanda-api.service';
import { reloadParts } from './qanda-parts';
import { QandaApiActions, QandaPageActions } from './qanda.actions';
import type { QandaSession } from './qanda.model';
import { qandaFeature } from './qanda.reducer';
import { qandaSelectors } from './qanda.selectors';
import { QandaService } from './qanda.service';
import { isSortedByVotes } from './question-rules';
import { readAdjacentPage, reloadPages } from './reload-pages';

function orderingOf(qanda: QandaSession): string {
  return isSortedByVotes(qanda) ? '-num_votes,created' : '-created';
}

@Injectable()
export class QandaPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(QandaApiService);
  private readonly loginPrompt = inject(LoginPromptService);
  private readonly qandaService = inject(QandaService);
  private readonly store = inject(Store);
  private readonly toastService = inject(ToastService);
  private readonly questions = this.store.selectSignal(qandaSelectors.selectAllQuestions);
  private readonly isSortedByVotes = this.store.selectSignal(qandaFeature.selectIsSortedByVotes);
  private readonly openQanda = this.store.selectSignal(qandaSelectors.selectOpenQanda);
  private readonly questionWindow = this.store.selectSignal(qandaSelectors.selectQuestionWindow);

  readonly fetchQandaPageData$ = createEffect(() =>
    readLive({
      on: [QandaPageActions.enterPage],
      until: [QandaPageActions.leavePage],
      changes: ({ qandaId }) =>
        this.qandaService.changedParts(qandaId, {
          qanda: this.openQanda,
          isSortedByVotes: this.isSortedByVotes,
          questionWindow: this.questionWindow,
          applyMessage: (message) => this.store.dispatch(QandaApiActions.realtimeQuestionMessage({ message })),
          applySettings: (qandaSession) => this.store.dispatch(QandaApiActions.fetchSessionSuccess({ qandaSession })),
          written$: this.actions$.pipe(
            ofType(QandaApiActions.submitQuestionSuccess, QandaApiActions.submitVoteSuccess),
            filter((written) => this.isSortedByVotes() || written.type === QandaApiActions.submitQuestionSuccess.type),
          ),
          scrolled$: this.actions$.pipe(ofType(QandaPageActions.scrollTo)),
        }),
      read: ({ qandaId }, appName) =>
        this.qandaService.writes
          .readUpToDate(
            forkJoin({
              qandaSession: this.api.getQanda(appName, qandaId),
              qandaVotes: this.api.getQandaVotes(appName, this.qandaService.participant().anonymousToken),
            }).pipe(
              switchMap((loaded) =>
                this.api
                  .getQandaInitialCursorPagination(appName, qandaId, orderingOf(loaded.qandaSession))
                  .pipe(map((paginatedResponse) => ({ ...loaded, paginatedResponse }))),
              ),
            ),
          )
          .pipe(
            tap(({ paginatedResponse }) => this.qandaService.removeStoredDrafts(qandaId, paginatedResponse.results)),
            map(QandaApiActions.getQandaPageDataSuccess),
          ),
      reload: ({ qandaId }, appName, changed, isJustRead) =>
        reloadParts(changed, {
          questions: () => this.reloadQuestionPages(qandaId, isJustRead && changed.length === 0),
          settings: () =>
            this.api
              .getQanda(appName, qandaId)
              .pipe(map((qandaSession) => QandaApiActions.fetchSessionSuccess({ qandaSession }))),
        }),
      failure: QandaApiActions.getQandaPageDataFailure,
      suppressErrorToast: true,
    }),
  );

  readonly fetchQuestions$ = createEffect(() =>
    readLatest({
      on: [QandaPageActions.scrollTo],
      until: [QandaPageActions.enterPage, QandaPageActions.leavePage],
      read: ({ position }) =>
        readAdjacentPage(this.questionWindow, position, (url) => this.api.getQandaCursorFromUrl(url)).pipe(
          map((paginatedResponse) => QandaApiActions.fetchCursorPageSuccess({ paginatedResponse })),
        ),
      failure: QandaApiActions.fetchCursorPageFailure,
    }),
  );

  readonly submitQuestion$ = createEffect(() =>
    write({
      on: [QandaPageActions.submitQuestion],
      key: () => 'questions',
      enqueue: true,
      queue: this.qandaService.writes,
      send: ({ qandaId, question }) =>
        this.qandaService
          .ask(qandaId, question)
          .pipe(map((stored) => QandaApiActions.submitQuestionSuccess({ qandaId, question: stored }))),
      reportFailure: this.qandaService.reportFailure,
      failure: QandaApiActions.submitQuestionFailure,
    }),
  );

  readonly showQuestionSentToast$ = createSideEffect([QandaApiActions.submitQuestionSuccess], () =>
    this.toastService.success('QANDA_SUBMITTING_QUESTION_SUCCESS'),
  );

  readonly submitVote$ = createEffect(() =>
    write({
      on: [QandaPageActions.submitVote],
      key: ({ questionId }) => questionId,
      queue: this.qandaService.writes,
      send: ({ qandaId, questionId }) => {
        const votesBefore = this.questions().find(({ id }) => id === questionId)?.num_votes;
        return this.qandaService.vote(qandaId, questionId).pipe(
          tap(() => this.toastService.success('QANDA_QUESTION_UPVOTE_TOAST')),
          map(({ vote: qandaVote, isNew }) =>
            QandaApiActions.submitVoteSuccess({ questionId, qandaVote, votesBefore: isNew ? votesBefore : undefined }),
          ),
        );
      },
      reportFailure: this.qandaService.reportFailure,
      failure: QandaApiActions.submitVoteFailure,
    }),
  );

  readonly navigateToLoginPage$ = createSideEffect([QandaPageActions.goToLogin], () =>
    this.loginPrompt.navigateToLoginWithRedirect(),
  );

  readonly sendQandaPageAnalytics$ = createSideEffect([QandaPageActions.enterPage], ({ qandaId }) =>
    this.analytics.viewPage('qanda', qandaId),
  );

  private reloadQuestionPages(qandaId: number, isJustRead: boolean): Observable<Action> {
    const fetchPage = (url: string) => this.api.getQandaCursorFromUrl(url);
    const fetchFirst = () => fetchPage(this.questionWindow().pages[0]?.currentUrl ?? '');
    return reloadPages(this.questionWindow, fetchFirst, fetchPage, isJustRead).pipe(
      tap((pages) => pages.forEach(({ results }) => this.qandaService.removeStoredDrafts(qandaId, results))),
      map((pages) => QandaApiActions.refreshPagesSuccess({ pages })),
    );
  }
}
