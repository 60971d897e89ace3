import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BannerFacadeService } from '@core/app/consent/banner-facade.service';
import { BannerActions } from '@core/app/consent/banner.actions';
import { TranslatePipe } from '@ngx-translate/core';
import { CookieCustomisationBannerComponent } from '../cookie-customisation-banner/cookie-customisation-banner.component';

@Component({
  selector: 'pv-cookie-banner',
  imports: [CookieCustomisationBannerComponent, TranslatePipe],
  templateUrl: './cookie-banner.component.html',
  styles: `
    @use '../cookie-card';

    section {
      inline-size: min(250px, 100vw - 2 * var(--pv-space-5));

      @include cookie-card.card;
    }
  `,
})
export class CookieBannerComponent {
  private readonly banner = inject(BannerFacadeService);
  protected readonly cookies = toSignal(this.banner.getCookieConfig(), { requireSync: true });

  protected acceptCookies(): void {
    this.banner.dispatch(BannerActions.acceptAllCookies());
  }

  protected customiseCookies(): void {
    this.banner.dispatch(BannerActions.showCookiesCustomisation({ show: true }));
  }
}
