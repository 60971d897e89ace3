import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, defer, map, merge, of, retry, switchMap, take, throwError, timer, type Observable } from 'rxjs';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import { API_URLS } from '../api/api-urls';
import { DOES_SOMETHING } from '../http/first-answer.interceptor';
import { isRefusal, isServerError } from '../http/http-status';
import { FIRST_DELAY_MS, MAX_REPEATS } from '../http/retry.interceptors';
import { growingPause } from '../streams/growing-pause';
import type {
  AuthenticatedPerson,
  DownloadToken,
  IdentityProvider,
  RefreshedTokens,
  UserAuthInfo,
  UserEmailInfo,
} from './authentication.model';

/** The first pause before a silent registration is sent again. A slow server would only get slower if it came sooner. */
const SILENCE_MS = 60_000;

@Service()
export class AuthenticationApiService {
  private readonly api = inject(ApiClient);
  private readonly http = inject(HttpClient);

  login(app: string, email: string, password: string) {
    return this.http
      .post<UserAuthInfo>(API_URLS.fullUrlV2(app, apiPath`/auth/login/`), { email, password })
      .pipe(map((info): UserAuthInfo => ({ ...info, auth: inDeviceTime(info.auth) })));
  }

  /**
   * Sent again like every step of a login, but the server would refuse to make the account twice. So it is first asked
   * whether the account is there, and if it is, the new user is logged in.
   */
  register(app: string, address: string, password: string, firstName: string, lastName: string) {
    const email = address.toLowerCase();
    const body = { email, password, first_name: firstName, last_name: lastName };
    const logInOr = (otherwise$: Observable<UserAuthInfo>) =>
      this.checkEmailAddress(app, email).pipe(
        switchMap(({ can_login }) => (can_login ? this.login(app, email, password) : otherwise$)),
      );
    return defer(() => {
      let sent = 0;
      const send$: Observable<UserAuthInfo> = defer(() => {
        sent++;
        const again$ = timer(SILENCE_MS * 2 ** (sent - 1)).pipe(
          switchMap(() => logInOr(send$)),
          // The first may still be answered, so that only a no counts here. Anything else is tried again.
          retry({ delay: (error: unknown) => (isRefusal(error) ? throwError(() => error) : of(0)) }),
        );
        return merge(this.http.post<UserAuthInfo>(API_URLS.fullUrlV2(app, apiPath`/auth/register/`), body), again$);
      }).pipe(
        take(1),
        catchError((error: unknown) => {
          const fail$ = throwError(() => error);
          if (isServerError(error) && sent <= MAX_REPEATS)
            return timer(growingPause(sent, FIRST_DELAY_MS)).pipe(switchMap(() => logInOr(send$)));
          // Another request may have made the account after the server was asked for it.
          return isRefusal(error) && sent > 1 ? logInOr(fail$) : fail$;
        }),
      );
      return send$;
    });
  }

  /** An empty answer passes for one without a token. */
  refreshAuthToken(app: string, refreshToken: string) {
    return this.api
      .post<RefreshedTokens>(app, apiPath`/refresh-token/`, { refresh_token: refreshToken })
      .pipe(map((tokens) => inDeviceTime({ ...tokens })));
  }

  getDownloadToken() {
    return this.http.get<DownloadToken>(API_URLS.downloadTokenFullUrl(), { context: DOES_SOMETHING });
  }

  submitPasscode(app: string, passcode: string) {
    return this.api.post(app, apiPath`/verify-passcode/`, { passcode });
  }

  submitForgotPassword(app: string, email: string) {
    return this.http.post<unknown>(API_URLS.rootUrl(apiPath`users/forgot-password/`), { email, app });
  }

  checkEmailAddress(app: string, email: string) {
    return this.api.post<UserEmailInfo>(app, apiPath`/check-email/`, { email });
  }

  /** False also when the server cannot say. */
  isEmailAddressVerified(app: string, email: string) {
    return this.checkEmailAddress(app, email).pipe(
      map(({ valid_email }) => valid_email),
      catchError(() => of(false)),
    );
  }

  requestSendVerificationEmail(app: string, email: string) {
    return this.api.post(app, apiPath`/send-email-verification/`, { email });
  }

  updatePassword(uid: string | null, newPassword: string, token: string | null) {
    const body = { uid, new_password: newPassword, token };
    return this.http.post<unknown>(API_URLS.rootUrl(apiPath`users/update-password/`), body);
  }

  verifyEmailAddress(token: string) {
    return this.http.get<unknown>(API_URLS.rootUrl(apiPath`users/verify-email/${token}/`), { context: DOES_SOMETHING });
  }

  getIdentityProviders(app: string) {
    return this.api.get<IdentityProvider[]>(app, apiPath`/identity-providers/`);
  }

  getAuthenticatedPerson(app: string) {
    return this.api.get<AuthenticatedPerson>(app, API_URLS.editProfile);
  }

  patchUserProfile(app: string, patch: Partial<AuthenticatedPerson>) {
    return this.api.patch<AuthenticatedPerson>(app, API_URLS.editProfile, patch);
  }
}

/** The server's clock decides expiry, so shift it by how far this device is off. */
function inDeviceTime<Tokens extends RefreshedTokens>(tokens: Tokens): Tokens {
  return { ...tokens, exp: tokens.exp - (tokens.iat - Date.now() / 1000) };
}
