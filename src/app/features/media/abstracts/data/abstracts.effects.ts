import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { ImageService } from '@core/content/images/image.service';
import { DownloadService } from '@core/content/links/download.service';
import { readLatest } from '@core/data/loading/read-latest';
import { write } from '@core/data/writing/write';
import { BreakpointService } from '@core/device/browser/breakpoint.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { enabledTabs } from '@features/session-layout/ui/enabled-tabs';
import { LARGE_SCREEN } from '@features/session-layout/ui/session-layout';
import { SessionTabEnum } from '@features/session-layout/ui/session-tab.model';
import { createEffect } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, filter, from, map, take, type Observable } from 'rxjs';
import { AbstractMediaTypeEnum, type AbstractSubmission } from './abstract.model';
import { AbstractsApiService } from './abstracts-api.service';
import { AbstractsActions } from './abstracts.actions';

@Injectable()
export class AbstractsEffects {
  private readonly api = inject(AbstractsApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly breakpoints = inject(BreakpointService);
  private readonly downloads = inject(DownloadService);
  private readonly images = inject(ImageService);
  private readonly isAuthenticated = inject(Store).selectSignal(AuthenticationSelectors.selectIsAuthenticated);
  private readonly toast = inject(ToastService);

  readonly getAbstractsModule$ = createEffect(() =>
    readLatest({
      on: [AbstractsActions.getModule],
      read: ({ moduleId }, appName) =>
        this.api
          .getAbstractModule(appName, moduleId)
          .pipe(map((module) => AbstractsActions.getModuleSuccess({ module }))),
      failure: AbstractsActions.httpError,
      suppressErrorToast: true,
    }),
  );

  readonly getFilters$ = createEffect(() =>
    readLatest({
      on: [AbstractsActions.getFilters],
      until: [AbstractsActions.getModule],
      read: ({ moduleId }, appName) =>
        this.api.getTags(appName, moduleId).pipe(map((filters) => AbstractsActions.getFiltersSuccess({ filters }))),
      failure: AbstractsActions.httpError,
      suppressErrorToast: true,
    }),
  );

  readonly getAbstractSubmissionDetail$ = createEffect(() =>
    readLatest({
      on: [AbstractsActions.getDetail],
      until: [AbstractsActions.leavePage],
      read: ({ moduleId, submissionId }, appName) =>
        this.api
          .getSubmission(appName, moduleId, submissionId)
          .pipe(map((submission) => AbstractsActions.getDetailSuccess({ submission }))),
      failure: AbstractsActions.getDetailFailure,
      suppressErrorToast: true,
    }),
  );

  readonly getDisplayedDocumentUrl$ = this.whileOpen(({ displayed_doc }) => {
    if (!displayed_doc) return EMPTY;
    if (!this.isAuthenticated()) throw new Error('A visitor has no download token.');
    return from(this.downloads.tokeniseDownloadUrl(displayed_doc.link)).pipe(
      map((link) => AbstractsActions.getDocumentLinkSuccess({ link })),
    );
  });

  readonly imageContentDimensions$ = this.whileOpen(({ displayed_media_type, displayed_image }) =>
    displayed_media_type === AbstractMediaTypeEnum.Img && displayed_image
      ? from(this.images.getImageDetail(displayed_image)).pipe(
          map((imageDetails) => AbstractsActions.imageDetailSuccess({ imageDetails })),
        )
      : EMPTY,
  );

  readonly goToInitialTab$ = this.whileOpen((submission) =>
    this.breakpoints.matches(LARGE_SCREEN).pipe(
      map((isLarge) => (isLarge ? (enabledTabs(submission)[0] ?? null) : SessionTabEnum.Content)),
      map((newTab) => AbstractsActions.changeTab({ newTab })),
    ),
  );

  // Waits for the user's own person record, which may load later than the poster when the app starts.
  readonly setHasLikedState$ = this.whileOpen(({ likes }) =>
    this.authentication.getAuthenticatedPerson().pipe(
      filterNotNull(),
      take(1),
      filter(({ id }) => likes.some(({ person }) => person === id)),
      map(() => AbstractsActions.hasLikedAbstract({ hasLiked: true })),
    ),
  );

  readonly toggleLike$ = createEffect(() =>
    write({
      on: [AbstractsActions.likeAbstract, AbstractsActions.unlikeAbstract],
      key: ({ submissionId }) => submissionId,
      send: ({ type, moduleId, submissionId }, appName) =>
        type === AbstractsActions.likeAbstract.type
          ? this.api
              .likeSubmission(appName, moduleId, submissionId)
              .pipe(map(() => AbstractsActions.likeAbstractSuccess({ submissionId })))
          : this.api
              .unlikeSubmission(appName, moduleId, submissionId)
              .pipe(map(() => AbstractsActions.unlikeAbstractSuccess({ submissionId }))),
      failure: AbstractsActions.httpError,
      suppressErrorToast: true,
    }),
  );

  readonly onGenericError$ = createSideEffect(
    [AbstractsActions.httpError, AbstractsActions.getDetailFailure],
    ({ error }) => this.toast.errorUnlessShown(error, 'ABSTRACTS_ERROR_GENERIC'),
  );

  /**
   * Runs `work` for the loaded submission, and cancels it when another submission is requested or the user leaves the
   * page.
   */
  private whileOpen(work: (submission: AbstractSubmission) => Observable<Action>) {
    return createEffect(() =>
      readLatest({
        on: [AbstractsActions.getDetailSuccess],
        until: [AbstractsActions.getDetail, AbstractsActions.leavePage],
        read: ({ submission }) => work(submission),
        failure: AbstractsActions.httpError,
        suppressErrorToast: true,
      }),
    );
  }
}
