import { Component, DestroyRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { UserAccountFacadeService } from '../data/account/user-account-facade.service';
import { UserMfaActions } from '../data/account/user-account.actions';
import { SettingRowComponent } from '../ui/setting-row.component';
import { UserMfaDeviceItemComponent } from '../ui/user-mfa-device-item.component';

@Component({
  selector: 'pv-user-mfa-devices',
  imports: [LoadingSpinnerComponent, SettingRowComponent, UserMfaDeviceItemComponent],
  template: `
    @if (initialising() || (!devices() && readRetry.isTryingAgain())) {
      <pv-loading-spinner inline />
    } @else if (!devices()) {
      <pv-setting-row
        heading="ACCOUNT_SETTINGS_VERIFICATION"
        hint="TOAST_WARN_MESSAGE_DEFAULT"
        action="SHARED_TRY_AGAIN"
        icon="refresh"
        (actionClicked)="readRetry.tryAgain()"
      />
    } @else if (devices()?.length === 0) {
      <pv-setting-row
        heading="ACCOUNT_SETTINGS_VERIFICATION"
        hint="ACCOUNT_SETTINGS_NO_DEVICES"
        action="ACCOUNT_SETTINGS_VERIFICATION_ADD_DEVICE"
        icon="add"
        (actionClicked)="account.dispatch(actions.addDevice())"
      />
    } @else {
      <pv-setting-row heading="ACCOUNT_SETTINGS_VERIFICATION" />
      @for (device of devices(); track device.id) {
        <pv-user-mfa-device-item
          [device]="device"
          (edit)="account.dispatch(actions.openEditDeviceModal({ device }))"
          (delete)="account.dispatch(actions.deleteDevice({ deviceId: device.id }))"
        />
      }
    }
  `,
  styles: `
    @use 'breakpoints';

    // As high as the row that usually replaces the spinner, to prevent a layout shift.
    pv-loading-spinner {
      block-size: 121px;

      @include breakpoints.from(sm) {
        block-size: var(--pv-touch-target);
      }
    }
  `,
  host: { class: 'pv-stack' },
})
export class UserMfaDevicesComponent {
  protected readonly account = inject(UserAccountFacadeService);
  protected readonly actions = UserMfaActions;
  protected readonly readRetry = inject(ReadRetryService);
  protected readonly initialising = toSignal(this.account.getMfaInitialising());
  protected readonly devices = toSignal(this.account.getMfaDevices());

  constructor() {
    this.account.dispatch(UserMfaActions.createComponent());
    inject(DestroyRef).onDestroy(() => this.account.dispatch(UserMfaActions.destroyComponent()));
  }
}
