import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import { API_URLS } from '@core/api/http/api-urls';
import { NOT_REPEATABLE } from '@core/api/http/hedging.interceptor';
import { catchError, map, of } from 'rxjs';
import type {
  AuthenticatedPerson,
  DownloadToken,
  IdentityProvider,
  RefreshedTokens,
  UserAuthInfo,
  UserEmailInfo,
} from './authentication.model';
import { registerWithRetries } from './register-with-retries';

@Service()
export class AuthenticationApiService {
  private readonly api = inject(ApiClient);
  private readonly http = inject(HttpClient);

  login(app: string, email: string, password: string) {
    return this.http
      .post<UserAuthInfo>(API_URLS.fullUrlV2(app, apiPath`/auth/login/`), { email, password })
      .pipe(map((info): UserAuthInfo => ({ ...info, auth: inDeviceTime(info.auth) })));
  }

  register(app: string, address: string, password: string, firstName: string, lastName: string) {
    const email = address.toLowerCase();
    const body = { email, password, first_name: firstName, last_name: lastName };
    return registerWithRetries({
      register$: this.http.post<UserAuthInfo>(API_URLS.fullUrlV2(app, apiPath`/auth/register/`), body),
      checkEmailAddress$: this.checkEmailAddress(app, email),
      login$: this.login(app, email, password),
    });
  }

  /** If the response is empty, emits an object without a token instead of null. */
  refreshAuthToken(app: string, refreshToken: string) {
    return this.api
      .post<RefreshedTokens>(app, apiPath`/refresh-token/`, { refresh_token: refreshToken })
      .pipe(map((tokens) => inDeviceTime({ ...tokens })));
  }

  getDownloadToken() {
    return this.http.get<DownloadToken>(API_URLS.downloadTokenFullUrl(), { context: NOT_REPEATABLE });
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

  /** Also emits false if the request fails. */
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
    return this.http.get<unknown>(API_URLS.rootUrl(apiPath`users/verify-email/${token}/`), { context: NOT_REPEATABLE });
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

/** Converts the expiry time from the server's clock to this device's clock. */
function inDeviceTime<Tokens extends RefreshedTokens>(tokens: Tokens): Tokens {
  return { ...tokens, exp: tokens.exp - (tokens.iat - Date.now() / 1000) };
}
