import { inject, Service } from '@angular/core';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { AppCoreFacadeService } from '@core/app-core/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { UrlUtilityService } from '@core/links/url-utility.service';
import { FailedReads } from '@core/loading/failed-reads.service';
import { filter, scan, startWith, switchMap, type Observable } from 'rxjs';
import { BannerAdApiService } from './banner-ad-api.service';
import type { BannerAd } from './banner-ad.model';

@Service()
export class BannerAdService {
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(BannerAdApiService);
  private readonly appCore = inject(AppCoreFacadeService);
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly failedReads = inject(FailedReads);
  private readonly urlUtility = inject(UrlUtilityService);

  /**
   * The open event's banners in order of id, read whenever the user gains access to it. `undefined` until they are
   * there.
   */
  followBanners(): Observable<BannerAd[] | undefined> {
    return this.appCore.getAppName().pipe(
      filter(Boolean),
      switchMap((appName) =>
        this.authentication.hasAppAccess().pipe(
          filter(Boolean),
          // Nobody misses an advert. So its user is not told, and a page with several of them lets the server rest for longer.
          switchMap(() =>
            this.failedReads.untilAnswered(
              this.api.getBannerAds(appName),
              () => undefined,
              (error, failures) => this.failedReads.nextTry(error, failures + 3),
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
