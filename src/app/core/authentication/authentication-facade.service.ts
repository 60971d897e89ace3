import { inject, Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { Actions, ofType } from '@ngrx/effects';
import { AuthenticationApiActions } from './authentication.actions';
import { AuthenticationSelectors } from './authentication.selectors';
import { LOGIN_ENDED } from './login-ended';

@Service()
export class AuthenticationFacadeService extends StoreFacade {
  private readonly actions$ = inject(Actions);

  readonly refreshDownloadTokenSuccess$ = this.actions$.pipe(ofType(AuthenticationApiActions.getDownloadTokenSuccess));
  readonly refreshDownloadTokenFailure$ = this.actions$.pipe(ofType(AuthenticationApiActions.getDownloadTokenFailure));
  readonly loginEnded$ = this.actions$.pipe(ofType(...LOGIN_ENDED));

  getUserAuthInfo() {
    return this.store.select(AuthenticationSelectors.selectUserAuthInfo);
  }

  getUser() {
    return this.store.select(AuthenticationSelectors.selectUser);
  }

  getAuthenticatedPerson() {
    return this.store.select(AuthenticationSelectors.selectAuthenticatedPerson);
  }

  getAnonymousToken() {
    return this.store.select(AuthenticationSelectors.selectAnonymousToken);
  }

  getAnonymousTokenIfUnauthenticated() {
    return this.store.select(AuthenticationSelectors.selectAnonymousTokenIfUnauthenticated);
  }

  getRedirectUrl() {
    return this.store.select(AuthenticationSelectors.selectRedirectUrl);
  }

  selectAppIdentityProviders() {
    return this.store.select(AuthenticationSelectors.selectAppIdentityProviders);
  }

  isAuthenticated() {
    return this.store.select(AuthenticationSelectors.selectIsAuthenticated);
  }

  isLoginRequired() {
    return this.store.select(AuthenticationSelectors.selectIsLoginRequired);
  }

  isPasscodeRequired() {
    return this.store.select(AuthenticationSelectors.selectIsPasscodeRequired);
  }

  isEmailVerificationRequired() {
    return this.store.select(AuthenticationSelectors.selectIsEmailVerificationRequired);
  }

  isMfaRequired() {
    return this.store.select(AuthenticationSelectors.selectIsMfaRequired);
  }

  hasAppAccess() {
    return this.store.select(AuthenticationSelectors.selectHasAppAccess);
  }

  hasAppAccessAndAuthenticated() {
    return this.store.select(AuthenticationSelectors.selectHasAppAccessAndAuthenticated);
  }
}
