import { Component, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { injectAppName } from '@core/app/current-app-name';
import type { ScrollPosition } from '@core/data/paging/page-window';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { PageWindowComponent } from '@shared/scrolling/page-window.component';
import { ActivityFeedListActions, type NewPostOptions } from '../../data/activity-feed.actions';
import { NewCommentComponent } from '../../ui/new-comment/new-comment.component';
import { NewPostsBannerComponent } from '../../ui/new-posts-banner.component';
import { PostComponent } from '../../ui/post/post.component';
import { SubmitPostComponent } from '../../ui/submit-post/submit-post.component';
import { FeedPage } from '../feed-page';

@Component({
  selector: 'pv-activity-feed-list-page',
  imports: [
    IonButton,
    IonContent,
    LoadStateComponent,
    NewCommentComponent,
    NewPostsBannerComponent,
    PageComponent,
    PageWindowComponent,
    PostComponent,
    SubmitPostComponent,
    TranslatePipe,
  ],
  templateUrl: './list-page.component.html',
  styles: `
    @use '../../ui/feed';

    pv-page-window.pv-column {
      --pv-no-data-padding: 0;

      @include feed.column;

      gap: var(--pv-space-3);
      min-block-size: 100%;
    }
  `,
})
export class ActivityFeedListPageComponent extends FeedPage {
  private readonly appName = injectAppName();
  private readonly pageWindow = viewChild(PageWindowComponent);
  private readonly restoredPage = keepPageState('page', () => this.pageWindow()?.visiblePageNumber());
  protected readonly moduleId = onModulePage({
    enter: (moduleId) =>
      this.feed.dispatch(ActivityFeedListActions.enterPage({ moduleId, first: this.restoredPage() })),
    leave: () => this.feed.dispatch(ActivityFeedListActions.leavePage()),
  });

  protected readonly view = toSignal(this.feed.getListView(), { requireSync: true });
  protected readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());

  protected startPost(options: NewPostOptions = {}): void {
    this.feed.dispatch(ActivityFeedListActions.startNewPost({ moduleId: this.moduleId(), ...options }));
  }

  protected logIn(): void {
    this.feed.dispatch(ActivityFeedListActions.clickLoginToPost());
  }

  protected viewNewPosts(): void {
    this.feed.dispatch(ActivityFeedListActions.viewNewPosts());
  }

  protected scrollTo(position: ScrollPosition): void {
    this.feed.dispatch(ActivityFeedListActions.scrollTo({ position }));
  }

  protected openPost(postId: number): void {
    this.feed.dispatch(ActivityFeedListActions.clickPost({ moduleId: this.moduleId(), postId }));
  }

  protected postUrl(postId: number): string {
    return `/${this.appName()}/${ROUTE_PATHS.module}/${this.moduleId()}/${MODULE_ROUTE_PATHS.feed}/${postId}`;
  }
}
