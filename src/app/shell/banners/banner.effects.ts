import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app/app-core.actions';
import { BannerActions } from '@core/app/consent/banner.actions';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readLive } from '@core/data/loading/read-live';
import { StorageService } from '@core/device/storage/storage.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { BannerApiService } from '@shell/banners/banner-api.service';
import { map, switchMap, takeUntil, tap } from 'rxjs';

const dismissedKey = (appName: string) => `${appName}-dismissed-global-message`;

/** Loads and dismisses the event's global message. */
@Injectable()
export class BannerEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(BannerApiService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly firstRender = inject(FirstRenderService);
  private readonly storage = inject(StorageService);
  private readonly appName = injectAppName();

  readonly listenToAppAccess$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      switchMap(() =>
        this.authentication.hasAppAccess().pipe(takeUntil(this.actions$.pipe(ofType(AppCoreActions.initialiseApp)))),
      ),
      map((hasAccess) => (hasAccess ? BannerActions.fetchGlobalBannerConfig() : BannerActions.resetGlobalBanner())),
    ),
  );

  readonly fetchGlobalBannerConfig$ = createEffect(() =>
    readLive({
      on: [BannerActions.fetchGlobalBannerConfig],
      until: [BannerActions.resetGlobalBanner],
      seenIn: () => 'layout',
      isReadAtStart: true,
      read: (_, appName) =>
        this.firstRender.settled$.pipe(
          switchMap(() => this.api.getBannerConfig(appName)),
          map((config) => BannerActions.fetchGlobalBannerConfigSuccess({ config })),
        ),
      failure: BannerActions.fetchGlobalBannerConfigFailure,
      suppressErrorToast: true,
      outlivesLogin: true,
    }),
  );

  readonly getHasDismissedGlobalBanner$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AppCoreActions.initialiseAppSuccess),
      switchMap(() => this.storage.watch(dismissedKey(this.appName()))),
      map((stored) => BannerActions.setHasDismissed({ hasDismissed: stored === true })),
    ),
  );

  readonly setHasDismissedGlobalBanner$ = createEffect(() =>
    this.actions$.pipe(
      ofType(BannerActions.dismissGlobalBanner),
      tap(() => this.storage.setStorageItem(dismissedKey(this.appName()), true)),
      map(() => BannerActions.setHasDismissed({ hasDismissed: true })),
    ),
  );
}
