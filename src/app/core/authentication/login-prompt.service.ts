import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { Store } from '@ngrx/store';
import { TranslateService } from '@ngx-translate/core';
import { NavigationActions } from '../routing/navigation.actions';
import { ROUTE_PATHS } from '../routing/route-paths';
import { AuthenticationActions } from './authentication.actions';

/** Offers the login page to a visitor who tried something that needs a login, and brings them back afterwards. */
@Service()
export class LoginPromptService {
  private readonly alerts = inject(AlertController);
  private readonly location = inject(Location);
  private readonly store = inject(Store);
  private readonly translate = inject(TranslateService);

  async showPrompt(messageKey: string, redirectUrl?: string): Promise<void> {
    const alert = await this.alerts.create({
      header: 'Log In?',
      message: this.translate.instant(messageKey) as string,
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Login', handler: () => this.navigateToLoginWithRedirect(redirectUrl) },
      ],
    });
    await alert.present();
  }

  navigateToLoginWithRedirect(redirectUrl?: string): void {
    this.navigateToLogin(redirectUrl || this.location.path());
  }

  navigateToLogin(redirectUrl?: string): void {
    if (redirectUrl) this.store.dispatch(AuthenticationActions.setRedirectUrl({ redirectUrl }));
    this.store.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.login] }));
  }
}
