import { inject, Injectable, Injector } from '@angular/core';
import { AppCoreActions } from '@core/app/app-core.actions';
import { BannerActions } from '@core/app/consent/banner.actions';
import { BannerSelectors } from '@core/app/consent/banner.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { DeviceService } from '@core/device/native/device.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { catchError, EMPTY, filter, forkJoin, map, of, switchMap, takeUntil, tap } from 'rxjs';
import { AnalyticsDataStream } from '../analytics/analytics-data-stream.service';
import { AnalyticsService } from '../analytics/analytics.service';
import { TagManagerApiService } from './tag-manager-api.service';
import { TagManagerActions } from './tag-manager.actions';
import { tagManagerFeature } from './tag-manager.reducer';
import type { TagManagerService } from './tag-manager.service';

@Injectable()
export class TagManagerEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(TagManagerApiService);
  private readonly device = inject(DeviceService);
  private readonly injector = inject(Injector);
  private readonly stream = inject(AnalyticsDataStream);
  private readonly appName = injectAppName();
  private readonly cookies = inject(Store).selectSignal(BannerSelectors.selectCookieConfig);
  private readonly hasAccess = inject(Store).selectSignal(AuthenticationSelectors.selectHasAppAccessAndAuthenticated);
  private readonly tags = inject(Store).selectSignal(tagManagerFeature.selectTags);
  /** Loaded only after consent, so that users who refuse don't download most of the tracking code. */
  private tagManager?: TagManagerService;

  /** Consent applies to one event only, so it also ends when another event opens. */
  private readonly consentEnded$ = this.actions$.pipe(
    ofType(TagManagerActions.removeTrackers, AppCoreActions.initialiseApp),
  );

  readonly startOnConsent$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        BannerActions.cookiesDismissed,
        BannerActions.fetchCookiesConfigurationSuccess,
        AuthenticationActions.completed,
      ),
      filter(() => !!this.cookies().cookies_dismissed && !!this.cookies().allow_analytics),
      map(() => TagManagerActions.initialiseTrackers()),
    ),
  );

  /** Also checks each fetched configuration, because the user may have withdrawn consent in another browser tab. */
  readonly stopOnWithdrawal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(BannerActions.cookiesDismissed, BannerActions.fetchCookiesConfigurationSuccess),
      filter(() => !this.cookies().allow_analytics),
      map(() => TagManagerActions.removeTrackers()),
    ),
  );

  readonly startPageViews$ = createEffect(() =>
    this.actions$.pipe(
      ofType(TagManagerActions.loadTrackingScriptsSuccess),
      tap(() => this.analytics.initialise()),
      map(() => TagManagerActions.initialiseAnalyticsSuccess()),
    ),
  );

  readonly fetchTags$ = createEffect(() =>
    readLatest({
      on: [TagManagerActions.initialiseTrackers],
      until: [TagManagerActions.removeTrackers],
      read: (_, appName) =>
        (this.hasAccess() ? this.api.fetchTags(appName) : of([])).pipe(
          map((tags) => TagManagerActions.fetchTagsSuccess({ tags })),
        ),
      failure: TagManagerActions.fetchTagsFailure,
      suppressErrorToast: true,
      outlivesLogin: true,
    }),
  );

  readonly chooseTagTypes$ = createEffect(() =>
    this.actions$.pipe(
      ofType(TagManagerActions.fetchTagsSuccess),
      map(() => [...new Set(this.tags().map(({ tag_type }) => tag_type))]),
      filter((types) => types.length > 0),
      map((types) => TagManagerActions.loadTrackingScripts({ types })),
    ),
  );

  readonly loadTrackers$ = createEffect(() =>
    this.actions$.pipe(
      ofType(TagManagerActions.loadTrackingScripts),
      switchMap(({ types }) =>
        forkJoin([import('./tag-manager.service'), this.device.getUUID()]).pipe(
          map(([{ TagManagerService }, nativeId]) => {
            this.tagManager = this.injector.get(TagManagerService);
            this.tagManager.loadTags(types, this.tags(), { app: this.appName(), nativeId });
            return TagManagerActions.loadTrackingScriptsSuccess();
          }),
          catchError((error: unknown) => {
            console.warn('The trackers could not be started.', error);
            return EMPTY;
          }),
          takeUntil(this.consentEnded$),
        ),
      ),
    ),
  );

  readonly removeTrackers$ = createEffect(() =>
    this.actions$.pipe(
      ofType(TagManagerActions.removeTrackers),
      tap(() => this.tagManager?.removeTags(this.appName())),
      // Deletes the video player's cookie, because the player itself does so only while it is visible.
      tap(() => (document.cookie = 'muxData=; max-age=0; path=/')),
      map(() => TagManagerActions.removeTrackersSuccess()),
    ),
  );

  readonly pauseForNextEvent$ = createSideEffect([AppCoreActions.initialiseApp], ({ appName }) => {
    this.stream.forget();
    this.tagManager?.pauseFor(appName);
  });
}
