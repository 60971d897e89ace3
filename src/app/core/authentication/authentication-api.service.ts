import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { catchError, defer, map, of } from 'rxjs';
import { ApiClient } from '../api/api-client.service';
import { apiPath } from '../api/api-path';
import { API_URLS } from '../api/api-urls';
import type {
  AuthenticatedPerson,
  DownloadToken,
  IdentityProvider,
  RefreshedTokens,
  UserAuthInfo,
  UserEmailInfo,
} from './authentication.model';

@Service()
export class AuthenticationApiService {
  private readonly api = inject(ApiClient);
  private readonly http = inject(HttpClient);

  login(app: string, email: string, password: string) {
    return defer(() =>
      this.http.post<UserAuthInfo>(API_URLS.fullUrlV2(app, apiPath`/auth/login/`), { email, password }),
    ).pipe(map((info): UserAuthInfo => ({ ...info, auth: inDeviceTime(info.auth) })));
  }

  register(app: string, email: string, password: string, firstName: string, lastName: string) {
    const body = { email: email.toLowerCase(), password, first_name: firstName, last_name: lastName };
    return defer(() => this.http.post<UserAuthInfo>(API_URLS.fullUrlV2(app, apiPath`/auth/register/`), body));
  }

  refreshAuthToken(app: string, refreshToken: string) {
    return this.api
      .post<RefreshedTokens>(app, apiPath`/refresh-token/`, { refresh_token: refreshToken })
      .pipe(map(inDeviceTime));
  }

  getDownloadToken() {
    return this.http.get<DownloadToken>(API_URLS.downloadTokenFullUrl());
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
    return defer(() => this.http.get<unknown>(API_URLS.rootUrl(apiPath`users/verify-email/${token}/`)));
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
