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

/** How long a token is reused. A token is valid for much longer, but a minute covers a few taps in a row. */
const TOKEN_REUSE_MS = 60_000;

/** Shows the notification that a file is loading only after this delay, so that the notification doesn't flash. */
const LOADING_NOTIFICATION_DELAY_MS = 500;

/**
 * Opens files that the API serves. The browser fetches them without the app's headers, so a short-lived token is added
 * to the URL.
 */
@Service()
export class DownloadService {
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly login = inject(CurrentLoginService);
  private readonly notifications = inject(NotificationsService);
  private readonly outsidePages = inject(OutsidePageService);
  private readonly toasts = inject(ToastService);
  private readonly pendingUrls = new Set<string>();
  /** The last token, and its time of arrival on the device's clock, which may be hours off the server's. */
  private readonly lastToken = toSignal(
    this.authentication.refreshDownloadTokenSuccess$.pipe(map(({ token }) => ({ token, time: Date.now() }))),
  );

  /**
   * Never fails: without a token, shows an error and opens nothing. A double tap opens the file once. `requestedOn` is
   * the URL of the page on which the user tapped.
   */
  async download(url: string, requestedOn = location.href): Promise<void> {
    if (this.pendingUrls.has(url)) return;
    this.pendingUrls.add(url);
    const isCurrent = this.login.createUnchangedCheck();
    const loadingTimer = setTimeout(() => this.showLoading(url), LOADING_NOTIFICATION_DELAY_MS);
    try {
      const link = await this.tokeniseDownloadUrl(url);
      this.outsidePages.open(link, location.href !== requestedOn, () => void this.download(url));
    } catch (error) {
      if (isCurrent()) this.toasts.errorUnlessShown(error);
    } finally {
      this.pendingUrls.delete(url);
      clearTimeout(loadingTimer);
      this.notifications.dismiss({ id: url });
    }
  }

  /**
   * Adds a token to a protected file's URL, for a page that embeds the file. Returns the URL unchanged if the file
   * isn't protected, or if the user isn't logged in. Fails if no token is available.
   */
  async tokeniseDownloadUrl(url: string): Promise<string> {
    const parsed = parseUrl(url);
    if (!parsed || !this.login.userAuthInfo() || !this.login.mayReceiveCredentials(url)) return url;
    parsed.searchParams.set('token', await this.getValidatedToken());
    return parsed.href;
  }

  /** Shows a notification instead of a spinner, because the tapped link may be anywhere on the page. */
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
    const lastToken = this.lastToken();
    const isRecent = lastToken?.token === download_token && elapsedMs(lastToken?.time ?? 0) < TOKEN_REUSE_MS;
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
