import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Store } from '@ngrx/store';
import { DialogService } from './dialog.service';

/**
 * Offers the login page to a visitor who tried something that needs a login, and returns them to the page afterwards.
 */
@Service()
export class LoginPromptService {
  private readonly dialogs = inject(DialogService);
  private readonly location = inject(Location);
  private readonly store = inject(Store);

  /** `message` is a translation key or plain text. Resolves when the visitor has closed the dialog. */
  async showPrompt(message: string, redirectUrl?: string): Promise<void> {
    await this.dialogs
      .showConfirm({ title: 'LOGIN_PROMPT_TITLE', message, confirmText: 'AUTHENTICATION_LOGIN' })
      .forEach(() => this.navigateToLoginWithRedirect(redirectUrl));
  }

  navigateToLoginWithRedirect(redirectUrl?: string): void {
    this.navigateToLogin(redirectUrl || this.location.path());
  }

  navigateToLogin(redirectUrl?: string): void {
    if (redirectUrl) this.store.dispatch(AuthenticationActions.setRedirectUrl({ redirectUrl }));
    this.store.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }));
  }
}
