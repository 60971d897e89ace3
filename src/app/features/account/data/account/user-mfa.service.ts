import { inject, Service } from '@angular/core';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';

/** The dialogs for the user's 2FA devices. */
@Service()
export class UserMfaService {
  private readonly dialogs = inject(DialogService);
  private readonly overlays = inject(OverlayService);

  showDeviceSetupDialog() {
    return this.overlays.openModal({
      component: () =>
        import('../../ui/user-mfa-device-setup/user-mfa-device-setup.component').then(
          (file) => file.UserMfaDeviceSetupComponent,
        ),
      label: 'MFA_QR_HEADING',
      cssClass: ['pv-modal-fit', 'user-device-setup-modal'],
    });
  }

  openEditDeviceModal(value: string, saveDraft: (text?: string) => void) {
    return this.dialogs.showPrompt({
      title: 'ACCOUNT_SETTINGS_VERIFICATION_EDIT_MODAL_TITLE',
      field: { name: 'device_name', label: 'ACCOUNT_SETTINGS_VERIFICATION_DEVICE_NAME', value, onChange: saveDraft },
      cancelText: 'ACCOUNT_SETTINGS_VERIFICATION_EDIT_MODAL_CANCEL',
      confirmText: 'ACCOUNT_SETTINGS_VERIFICATION_EDIT_MODAL_SAVE',
    });
  }

  openDeleteConfirmationModal() {
    return this.dialogs.showConfirm({
      title: 'ACCOUNT_SETTINGS_DELETE',
      message: 'ACCOUNT_SETTINGS_CONFIRM_DELETE_MESSAGE',
      cancelText: 'ACCOUNT_SETTINGS_VERIFICATION_EDIT_MODAL_CANCEL',
      confirmText: 'ACCOUNT_SETTINGS_CONFIRM_DELETE',
    });
  }
}
