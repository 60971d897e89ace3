import { inject, Injectable } from '@angular/core';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { ImageViewerService } from '@shared/image-viewer/image-viewer.service';
import { EMPTY, exhaustMap, filter, map, takeUntil, tap } from 'rxjs';
import {
  ActivityFeedActions,
  ActivityFeedListActions,
  ActivityFeedPostPageActions,
} from '../data/activity-feed.actions';
import { activityFeedFeature } from '../data/activity-feed.feature';
import { ActivityFeedService } from './activity-feed.service';

@Injectable()
export class ActivityFeedDialogEffects {
  private readonly actions$ = inject(Actions);
  private readonly appName = injectAppName();
  private readonly dialogs = inject(ActivityFeedService);
  private readonly imageViewer = inject(ImageViewerService);
  private readonly store = inject(Store);
  private readonly moduleId = this.store.selectSignal(activityFeedFeature.selectModuleId);
  private readonly person = this.store.selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly leavePage$ = this.actions$.pipe(
    ofType(ActivityFeedListActions.leavePage, ActivityFeedPostPageActions.leavePage),
  );

  readonly openNewPostModal$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(ActivityFeedListActions.startNewPost),
        exhaustMap(({ moduleId, ...options }) =>
          this.dialogs.showNewPostModal(this.appName(), moduleId, options).pipe(takeUntil(this.loginEnded$)),
        ),
      ),
    { dispatch: false },
  );

  readonly openEditPostModal$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(ActivityFeedActions.openEditPostModal),
        exhaustMap(({ post }) => {
          const moduleId = this.moduleId();
          return moduleId ? this.dialogs.showEditPostModal(moduleId, post).pipe(takeUntil(this.loginEnded$)) : EMPTY;
        }),
      ),
    { dispatch: false },
  );

  readonly openReportPostMenu$ = createEffect(() =>
    this.actions$.pipe(
      ofType(ActivityFeedActions.openReportPostMenu),
      exhaustMap(({ postId }) =>
        this.dialogs.openReportMenu().pipe(
          filter(Boolean),
          map((action) => ActivityFeedActions.reportPostAction({ postId, action })),
          takeUntil(this.leavePage$),
        ),
      ),
    ),
  );

  readonly openActionMenu$ = createSideEffect([ActivityFeedActions.openActionMenu], ({ post, event }) =>
    this.dialogs.openPostActionMenu(
      event,
      post,
      !!post.author && post.author.id === this.person()?.id,
      !!this.person(),
    ),
  );

  readonly openCommentMenu$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(ActivityFeedPostPageActions.commentClick),
        filter(({ comment: { author } }) => !!author && author.id === this.person()?.id),
        tap(({ comment, event }) => this.dialogs.openCommentActionMenu(event, comment)),
      ),
    { dispatch: false },
  );

  readonly viewImage$ = createSideEffect([ActivityFeedPostPageActions.clickImage], ({ imageUrl }) =>
    this.imageViewer.show(imageUrl),
  );
}
