import { inject, Service } from '@angular/core';
import { parseUrl } from '@core/api/http/parse-url';
import { injectText } from '@core/app/i18n/text';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { httpUrl } from '@core/content/links/safe-url';
import { WindowToken } from '@core/device/browser/window.token';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { Store } from '@ngrx/store';

/** Opens an identity provider's login page. */
@Service()
export class SsoService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly store = inject(Store);
  private readonly text = injectText();
  private readonly window = inject(WindowToken);

  /**
   * In a browser, leaves the app. After the login, the provider reopens the app with an `sso_token` in the URL. Uses
   * the top window, because providers don't load in an iframe.
   */
  async open(loginUrl: string): Promise<void> {
    const url = httpUrl(loginUrl);
    if (!url) throw new Error('The identity provider has no valid URL.');
    if (this.bridge.isNative) await this.openNative(url);
    else (this.window.top ?? this.window).location.href = url;
  }

  private async openNative(url: string): Promise<void> {
    const { InAppBrowser, DefaultWebViewOptions } = await this.bridge.browser;
    let authToken: string | undefined;
    const stopListening = () => listeners.forEach((listener) => void listener.remove());
    const listeners = await Promise.all([
      InAppBrowser.addListener('browserPageNavigationCompleted', (page) => {
        const token = parseUrl(page.url ?? '')?.searchParams.get('token');
        if (!token || authToken) return;
        authToken = token;
        void InAppBrowser.close();
      }),
      InAppBrowser.addListener('browserClosed', () => {
        stopListening();
        if (authToken) this.store.dispatch(AuthenticationActions.ssoExchangeToken({ authToken }));
      }),
    ]);
    try {
      await InAppBrowser.openInWebView({
        url,
        options: {
          ...DefaultWebViewOptions,
          showURL: false,
          closeButtonText: this.text('CANCEL'),
        },
      });
    } catch (error) {
      stopListening();
      throw error;
    }
  }
}
