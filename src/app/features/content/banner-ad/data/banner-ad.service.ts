import { inject, Service } from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { filter, scan, startWith, switchMap, type Observable } from 'rxjs';
import { BannerAdApiService } from './banner-ad-api.service';
import type { BannerAd } from './banner-ad.model';

@Service()
export class BannerAdService {
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(BannerAdApiService);
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly readRetry = inject(ReadRetryService);
  private readonly urlUtility = inject(UrlUtilityService);

  /**
   * Emits `undefined` until the first request ends, and then the current event's banners, sorted by id. Reloads the
   * banners whenever the user gains access to the event.
   */
  getBannerAds(): Observable<BannerAd[] | undefined> {
    return this.appCore.getAppName().pipe(
      filter(Boolean),
      switchMap((appName) =>
        this.authentication.hasAppAccess().pipe(
          filter(Boolean),
          // Reports no failures, because nobody misses a banner. Retries start with a longer delay than usual, because
          // each of the page's banner components sends its own requests.
          switchMap(() =>
            this.readRetry.retryUntilSuccess(
              this.api.getBannerAds(appName),
              () => undefined,
              (error, failures) => this.readRetry.nextAttempt(error, failures + 3),
            ),
          ),
          scan((shown: BannerAd[], fetched) => fetched?.toSorted((a, b) => a.id - b.id) ?? shown, []),
          startWith(undefined),
        ),
      ),
    );
  }

  handleBannerClick({ id, url }: BannerAd): void {
    if (!url) return;
    this.analytics.clickItem('banner_ad', id);
    if (url.startsWith('http')) void this.urlUtility.open(url);
  }
}
