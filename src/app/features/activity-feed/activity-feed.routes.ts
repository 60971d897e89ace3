import type { Routes } from '@angular/router';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import type { RouteData } from '@core/routing/route-data';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { ActivityFeedListEffects } from './data/activity-feed-list.effects';
import { ActivityFeedPostPageEffects } from './data/activity-feed-post-page.effects';
import { ActivityFeedPostEffects } from './data/activity-feed-post.effects';
import { ActivityFeedApiActions } from './data/activity-feed.actions';
import { activityFeedFeature } from './data/activity-feed.feature';
import { ActivityFeedDialogEffects } from './dialogs/activity-feed-dialog.effects';
import { ActivityFeedListPageComponent } from './pages/list-page/list-page.component';
import { ActivityFeedPostPageComponent } from './pages/post-page/post-page.component';

export const ACTIVITY_FEED_ROUTES: Routes = [
  {
    path: '',
    providers: [
      provideState(activityFeedFeature),
      provideEffects(
        ActivityFeedListEffects,
        ActivityFeedPostEffects,
        ActivityFeedPostPageEffects,
        ActivityFeedDialogEffects,
      ),
      provideNotFoundOn(ActivityFeedApiActions.fetchPostPageFailure),
    ],
    children: [
      { path: '', component: ActivityFeedListPageComponent },
      {
        path: ':postId',
        component: ActivityFeedPostPageComponent,
        data: { title: { static: 'PAGE_TITLE_FEED_POST' } } satisfies RouteData,
      },
    ],
  },
];
