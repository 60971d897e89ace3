import { afterNextRender, Component, ElementRef, inject, input, viewChild } from '@angular/core';
import { BannerFacadeService } from '@core/app/consent/banner-facade.service';
import { BannerActions } from '@core/app/consent/banner.actions';
import type { CookieConfig } from '@core/app/consent/banner.model';
import { TosDialogService } from '@features/auth/ui/tos-dialog.service';
import { TranslatePipe } from '@ngx-translate/core';
import { completePreferences } from '../cookie-preferences.service';

@Component({
  selector: 'pv-cookie-customisation-banner',
  imports: [TranslatePipe],
  templateUrl: './cookie-customisation-banner.component.html',
  styleUrl: './cookie-customisation-banner.component.scss',
})
export class CookieCustomisationBannerComponent {
  private readonly banner = inject(BannerFacadeService);
  private readonly tosDialog = inject(TosDialogService);
  private readonly card = viewChild.required<ElementRef<HTMLElement>>('card');

  readonly cookieConfig = input.required<CookieConfig>();

  constructor() {
    // Focuses the banner, because the button that opened the banner has been removed.
    afterNextRender(() => this.card().nativeElement.focus());
  }

  protected acceptCookies(): void {
    this.banner.dispatch(BannerActions.acceptAllCookies());
  }

  protected saveSelection(allow_analytics: boolean): void {
    const cookies = completePreferences({ ...this.cookieConfig(), allow_analytics, cookies_dismissed: true });
    this.banner.dispatch(BannerActions.saveSelectedCookies({ cookies }));
  }

  protected showCookieNotice(): void {
    void this.tosDialog.showCookieNotice();
  }
}
