import { Component, inject, input, type OnInit } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule } from '@angular/forms';
import { NotificationPreferenceEnum } from '@core/api/models/api-models';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { SettingCheckboxComponent } from '@features/auth/ui/setting-checkbox.component';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalComponent } from '@shared/modal/modal.component';
import type { NotificationSettings } from '../../data/account/user-account.actions';

const { soundNotifications, silentNotifications } = NotificationPreferenceEnum;

@Component({
  selector: 'pv-notifications-modal',
  imports: [IonButton, ModalComponent, ReactiveFormsModule, SettingCheckboxComponent, TranslatePipe],
  templateUrl: './notifications-modal.component.html',
  styles: `
    @use 'dialog';

    @include dialog.layout;
  `,
})
export class NotificationsModalComponent implements OnInit {
  readonly loggedInUser = input.required<AuthenticatedPerson>();
  readonly overlay = inject<OverlayRef<NotificationSettings>>(OverlayRef);

  protected readonly form = inject(NonNullableFormBuilder).group({
    notificationSoundsEnabled: false,
    receiveAutomatedEmails: false,
  });

  ngOnInit(): void {
    const person = this.loggedInUser();
    this.form.patchValue({
      notificationSoundsEnabled: person.in_app_notification_preference === soundNotifications,
      receiveAutomatedEmails: person.receive_automated_emails,
    });
  }

  protected save(): void {
    const { notificationSoundsEnabled, receiveAutomatedEmails } = this.form.getRawValue();
    this.overlay.close({
      in_app_notification_preference: notificationSoundsEnabled ? soundNotifications : silentNotifications,
      receive_automated_emails: receiveAutomatedEmails,
    });
  }
}
