import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { forkJoin, map, of } from 'rxjs';
import { SocialMediaApiService } from './social-media-api.service';
import { SocialMediaApiActions, TwitterPageActions } from './social-media.actions';
import { socialMediaFeature } from './social-media.reducer';

@Injectable()
export class TwitterPageEffects {
  private readonly api = inject(SocialMediaApiService);
  private readonly cursors = inject(Store).selectSignal(socialMediaFeature.selectCursors);

  readonly getTwitterPageData$ = createEffect(() =>
    readLatest({
      on: [TwitterPageActions.enterPage],
      until: [TwitterPageActions.leavePage],
      read: ({ moduleId, mode }, appName) =>
        forkJoin({
          page: this.api.getTweets(appName, moduleId, mode),
          module: this.api.getSocialMediaModule(appName, moduleId),
        }).pipe(map(SocialMediaApiActions.getTwitterPageDataSuccess)),
      failure: SocialMediaApiActions.getTwitterPageDataFailure,
    }),
  );

  readonly getMoreTweets$ = createEffect(() =>
    readLatest({
      on: [TwitterPageActions.getMoreTweets],
      until: [TwitterPageActions.leavePage, TwitterPageActions.enterPage],
      read: ({ moduleId, mode, direction }, appName) => {
        const { max_id, since_id } = this.cursors();
        if (!max_id || !since_id) return of(SocialMediaApiActions.getMoreTweetsSuccess({ direction }));
        return this.api
          .getTweets(appName, moduleId, mode, direction === 'next' ? { max_id } : { since_id })
          .pipe(map((page) => SocialMediaApiActions.getMoreTweetsSuccess({ page, direction })));
      },
      failure: SocialMediaApiActions.getMoreTweetsFailure,
    }),
  );
}
