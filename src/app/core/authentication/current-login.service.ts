import { inject, Service } from '@angular/core';
import { pathBelowApi } from '@core/api/http/api-urls';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { Store } from '@ngrx/store';
import { AuthenticationSelectors } from './authentication.selectors';

/** Provides the current credentials for requests, and decides which URLs may receive them. */
@Service()
export class CurrentLoginService {
  private readonly store = inject(Store);
  private readonly appName = injectAppName();
  private readonly appSettings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly serial = this.store.selectSignal(AuthenticationSelectors.selectLoginSerial);

  readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);
  readonly otpSignature = this.store.selectSignal(AuthenticationSelectors.selectOtpSignature);

  /** True for the API's URLs, except those that belong to other events. */
  mayReceiveCredentials(url: string): boolean {
    const path = pathBelowApi(url);
    if (path === undefined) return false;
    const event = /^(?:v2\/)?apps\/([^/]+)/.exec(path)?.[1]?.toLowerCase();
    const ownNames = [this.appName(), this.appSettings()?.url_name ?? ''];
    return !event || ownNames.some((name) => encodeURIComponent(name).toLowerCase() === event);
  }

  /**
   * Call this before an asynchronous operation, and the returned function after it. That function returns `false` if a
   * login has begun or ended in the meantime, or if another event has opened.
   */
  createUnchangedCheck(): () => boolean {
    const serial = this.serial();
    return () => serial === this.serial();
  }
}
