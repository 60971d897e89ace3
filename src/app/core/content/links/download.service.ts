import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { parseUrl } from '@core/api/http/parse-url';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { NOTIFICATION_DURATION } from '@core/overlays/notifications/notification.model';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { elapsedMs } from '@core/util/time/elapsed';
import { firstValueFrom, map, merge } from 'rxjs';
import { OutsidePageService } from './outside-page.service';

/** For how long a token is used again: far less than it lasts, and enough for a few taps in a row. */
const TOKEN_REUSE_MS = 60_000;

/** The card that says "loading" waits for this long. One that comes and goes at once would only startle. */
const LOADING_CARD_DELAY_MS = 500;

/** Files served by the API. The browser fetches them without our headers, so a short-lived token rides in the URL. */
@Service()
export class DownloadService {
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly login = inject(CurrentLoginService);
  private readonly notifications = inject(NotificationsService);
  private readonly outside = inject(OutsidePageService);
  private readonly toasts = inject(ToastService);
  private readonly pendingUrls = new Set<string>();
  /**
   * The last token, and when it came. Only the time since then is measured with the device's clock, which may be hours
   * off the server's.
   */
  private readonly received = toSignal(
    this.authentication.refreshDownloadTokenSuccess$.pipe(map(({ token }) => ({ token, time: Date.now() }))),
  );

  /**
   * Never fails: without a token it opens nothing and tells the user. A double tap opens the file once. `askedOn` is
   * the address of the page on which the user tapped.
   */
  async download(url: string, requestedOn = location.href): Promise<void> {
    if (this.pendingUrls.has(url)) return;
    this.pendingUrls.add(url);
    const isCurrent = this.login.createUnchangedCheck();
    const loadingTimer = setTimeout(() => this.showLoading(url), LOADING_CARD_DELAY_MS);
    try {
      const link = await this.tokeniseDownloadUrl(url);
      this.outside.open(link, location.href !== requestedOn, () => void this.download(url));
    } catch (error) {
      if (isCurrent()) this.toasts.errorUnlessShown(error);
    } finally {
      this.pendingUrls.delete(url);
      clearTimeout(loadingTimer);
      this.notifications.dismiss({ id: url });
    }
  }

  /**
   * For a page that embeds a protected file. The URL stays as it is for a visitor, and when it is not the open
   * event's API. Fails when no token can be had.
   */
  async tokeniseDownloadUrl(url: string): Promise<string> {
    const parsed = parseUrl(url);
    if (!parsed || !this.login.userAuthInfo() || !this.login.mayReceiveCredentials(url)) return url;
    parsed.searchParams.set('token', await this.getValidatedToken());
    return parsed.href;
  }

  /** A card, since the link may be anywhere, or have come without a tap. */
  private showLoading(id: string): void {
    this.notifications.createNotification({
      id,
      title: 'SHARED_LOADING',
      icon: 'hourglass_top',
      duration: NOTIFICATION_DURATION.persist,
      silent: true,
    });
  }

  private async getValidatedToken(): Promise<string> {
    const { download_token, download_token_expiry = '' } = this.login.userAuthInfo()?.auth ?? {};
    const received = this.received();
    const isRecent = received?.token === download_token && elapsedMs(received?.time ?? 0) < TOKEN_REUSE_MS;
    if (download_token && isRecent && Date.parse(download_token_expiry) >= Date.now()) return download_token;

    const response = firstValueFrom(
      merge(
        this.authentication.refreshDownloadTokenSuccess$,
        this.authentication.refreshDownloadTokenFailure$,
        this.authentication.loginEnded$.pipe(map(() => ({ error: new Error('The login has ended.') }))),
      ),
    );
    this.authentication.dispatch(AuthenticationActions.refreshDownloadToken());
    const result = await response;
    if ('error' in result) throw result.error;
    return result.token;
  }
}
