import { Component, computed, inject } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { UserAccountFacadeService } from '../../data/account/user-account-facade.service';
import { UserAccountActions } from '../../data/account/user-account.actions';
import { SettingRowComponent } from '../../ui/setting-row.component';
import { UserMfaDevicesComponent } from '../user-mfa-devices.component';

@Component({
  selector: 'pv-user-account-page',
  imports: [IonContent, SettingRowComponent, TranslatePipe, UserMfaDevicesComponent],
  templateUrl: './user-account-page.component.html',
  styles: `
    .pv-card > * {
      padding: var(--pv-space-5);

      &:not(:first-child) {
        border-block-start: 1px solid var(--pv-divider-color);
      }
    }
  `,
})
export class UserAccountPageComponent {
  protected readonly account = inject(UserAccountFacadeService);
  protected readonly pendingActions = inject(PendingActions);
  /** Whether the settings dialogs can open. False while the settings are being fetched for a dialog, or saved. */
  protected readonly isSettled = computed(() =>
    [
      AuthenticationActions.patchAuthenticatedPerson,
      UserAccountActions.openNotificationSettings,
      UserAccountActions.openPrivacySettings,
    ].every((action) => !this.pendingActions.has(action)),
  );
  protected readonly actions = UserAccountActions;
}
