import { inject, Service } from '@angular/core';
import { pathBelowApi } from '@core/api/http/api-urls';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { injectAppName } from '@core/app/current-app-name';
import { Store } from '@ngrx/store';
import { AuthenticationSelectors } from './authentication.selectors';

/** The login as a request needs it: its credentials right now, and where they may go. */
@Service()
export class CurrentLoginService {
  private readonly store = inject(Store);
  private readonly appName = injectAppName();
  private readonly appSettings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);
  private readonly serial = this.store.selectSignal(AuthenticationSelectors.selectLoginSerial);

  readonly userAuthInfo = this.store.selectSignal(AuthenticationSelectors.selectUserAuthInfo);
  readonly otpSignature = this.store.selectSignal(AuthenticationSelectors.selectOtpSignature);

  /** Credentials go to the API alone, and there to no event but the one that issued them. */
  mayReceiveCredentials(url: string): boolean {
    const path = pathBelowApi(url);
    if (path === undefined) return false;
    const event = /^(?:v2\/)?apps\/([^/]+)/.exec(path)?.[1]?.toLowerCase();
    const ownNames = [this.appName(), this.appSettings()?.url_name ?? ''];
    return !event || ownNames.some((name) => encodeURIComponent(name).toLowerCase() === event);
  }

  /**
   * Call this before something that takes a while. The function that it returns tells whether the event and the login,
   * or the lack of one, are still the same.
   */
  createUnchangedCheck(): () => boolean {
    const serial = this.serial();
    return () => serial === this.serial();
  }
}
