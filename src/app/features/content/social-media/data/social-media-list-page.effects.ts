import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { injectAppName } from '@core/app/current-app-name';
import { OutsidePageService } from '@core/content/links/outside-page.service';
import { readLatest } from '@core/data/loading/read-latest';
import { NavigationHistoryActions } from '@core/navigation/history/navigation-history.actions';
import { navigationHistoryFeature } from '@core/navigation/history/navigation-history.reducer';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, filter, map, mergeMap, of, switchMap, take } from 'rxjs';
import { socialAccountsOf } from './social-accounts';
import { SocialMediaApiService } from './social-media-api.service';
import { getProfileUrl } from './social-media-urls';
import { SocialMediaApiActions, SocialMediaListPageActions } from './social-media.actions';

@Injectable()
export class SocialMediaListPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(SocialMediaApiService);
  private readonly appName = injectAppName();
  private readonly currentHistoryState = inject(Store).selectSignal(navigationHistoryFeature.selectCurrentState);
  private readonly outsidePages = inject(OutsidePageService);
  private readonly router = inject(Router);

  readonly getSocialMediaListPageData$ = createEffect(() =>
    readLatest({
      on: [SocialMediaListPageActions.enterPage],
      until: [SocialMediaListPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ socialMediaModuleId }, appName) =>
        this.api
          .getSocialMediaModule(appName, socialMediaModuleId)
          .pipe(
            map((socialMediaModule) => SocialMediaApiActions.getSocialMediaListPageDataSuccess({ socialMediaModule })),
          ),
      failure: SocialMediaApiActions.getSocialMediaListPageDataFailure,
    }),
  );

  readonly redirectIfOneSocialMedia$ = createEffect(() =>
    this.actions$.pipe(
      ofType(SocialMediaListPageActions.enterPage),
      switchMap(() =>
        this.actions$.pipe(
          ofType(SocialMediaApiActions.getSocialMediaListPageDataSuccess),
          map(({ socialMediaModule }, index) => ({ socialMediaModule, isReload: index > 0 })),
        ),
      ),
      mergeMap(({ socialMediaModule, isReload }) => {
        const [account, another] = socialAccountsOf(socialMediaModule);
        if (!account || another) return EMPTY;
        // An account without `segments` opens the social network's own site in a new window. If the user returns to the
        // list with the browser's Back button, the site shouldn't open again.
        const isBack = !isReload && this.router.lastSuccessfulNavigation()?.trigger === 'popstate';
        if (!account.segments && isBack) return EMPTY;
        // Replaces the list in the browser's history. Otherwise, the Back button would open the list, which would open
        // the account again.
        return of(
          SocialMediaListPageActions.goToAccount({ account, moduleId: socialMediaModule.id, replaceUrl: true }),
        );
      }),
    ),
  );

  /**
   * If the list has only one account, removes the list from the history of the app's own Back button. Otherwise, that
   * button would open the list, which would open the account again.
   */
  readonly forgetList$ = createEffect(() =>
    this.actions$.pipe(
      ofType(SocialMediaApiActions.getSocialMediaListPageDataSuccess),
      filter(({ socialMediaModule }) => socialAccountsOf(socialMediaModule).length === 1),
      switchMap(({ socialMediaModule: { id } }) =>
        this.actions$.pipe(
          ofType(SocialMediaListPageActions.leavePage),
          take(1),
          filter(() => !!this.currentHistoryState()?.name.endsWith(`/${id}/${MODULE_ROUTE_PATHS.socialmedia}`)),
          map(() => NavigationHistoryActions.forget()),
        ),
      ),
    ),
  );

  readonly goToAccount$ = createSideEffect(
    [SocialMediaListPageActions.goToAccount],
    ({ account: { network, name, segments }, moduleId, replaceUrl }) => {
      if (!segments) {
        this.outsidePages.openInNewWindow(getProfileUrl(network, name));
        return;
      }
      // Not `NavigationActions`, because they would split an account's name that contains "/" into two segments.
      const moduleSegments = ['/', this.appName(), ROUTE_PATHS.module, moduleId, MODULE_ROUTE_PATHS.socialmedia];
      void this.router.navigate([...moduleSegments, ...segments], replaceUrl ? { replaceUrl, info: 'same page' } : {});
    },
  );
}
