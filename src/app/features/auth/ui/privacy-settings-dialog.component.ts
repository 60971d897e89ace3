import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { NonNullableFormBuilder, ReactiveFormsModule } from '@angular/forms';
import type { AppSettings } from '@core/app/app-settings.model';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalComponent } from '@shared/modal/modal.component';
import { privacySettingsOf, type PrivacySettings } from '../data/legal/privacy-settings';
import { SettingCheckboxComponent } from './setting-checkbox.component';

interface Choice {
  key: keyof PrivacySettings;
  label: string;
  hint: string;
  isOffered: (app: AppSettings, person: AuthenticatedPerson) => boolean;
}

const CHOICES: Choice[] = [
  {
    key: 'profileVisible',
    label: 'PRIVACY_SETTINGS_DIALOG_LABEL_PROFILE_VISIBLE',
    hint: 'PRIVACY_SETTINGS_DIALOG_SUBLABEL_PROFILE_VISIBLE',
    isOffered: () => true,
  },
  {
    key: 'chatEnabled',
    label: 'PRIVACY_SETTINGS_DIALOG_LABEL_CHAT',
    hint: 'PRIVACY_SETTINGS_DIALOG_SUBLABEL_CHAT',
    isOffered: (app) => app.can_chat,
  },
  {
    key: 'acceptsVideoCalls',
    label: 'PRIVACY_SETTINGS_DIALOG_LABEL_AVAILABLE_FOR_VIDEO_MEETINGS',
    hint: 'PRIVACY_SETTINGS_DIALOG_SUBLABEL_AVAILABLE_FOR_VIDEO_MEETINGS',
    isOffered: (app) => app.enable_delegate_video_calls,
  },
  {
    key: 'meetingBookingEnabled',
    label: 'PRIVACY_SETTINGS_DIALOG_LABEL_MEETING_BOOKING',
    hint: 'PRIVACY_SETTINGS_DIALOG_SUBLABEL_MEETING_BOOKING',
    isOffered: (app, person) => app.mbookings_enabled || person.meeting_booking_allowed,
  },
  {
    key: 'businessCardsEnabled',
    label: 'PRIVACY_SETTINGS_DIALOG_LABEL_BUSINESS_CARDS',
    hint: 'PRIVACY_SETTINGS_DIALOG_SUBLABEL_BUSINESS_CARDS',
    isOffered: (app) => app.business_cards_enabled,
  },
];

/** The dialog returns all five settings. Those that the event doesn't offer keep their initial value. */
@Component({
  selector: 'pv-privacy-settings-dialog',
  imports: [IonButton, ModalComponent, ReactiveFormsModule, SettingCheckboxComponent, TranslatePipe],
  template: `
    <pv-modal header="PRIVACY_SETTINGS_DIALOG_TITLE" icon="admin_panel_settings" [canClose]="false">
      <form [formGroup]="form" (ngSubmit)="overlay.close(form.getRawValue())">
        <div class="body">
          <p class="intro">{{ 'PRIVACY_SETTINGS_DIALOG_CONTENT' | translate }}</p>
          @for (choice of choices(); track choice.key) {
            <pv-setting-checkbox [control]="form.controls[choice.key]" [label]="choice.label" [hint]="choice.hint" />
          }
        </div>
        <div class="footer">
          <ion-button type="submit">{{ 'PRIVACY_SETTINGS_DIALOG_OK_BUTTON' | translate }}</ion-button>
        </div>
      </form>
    </pv-modal>
  `,
  styles: `
    @use 'dialog';

    @include dialog.layout;
  `,
})
export class PrivacySettingsDialogComponent implements OnInit {
  readonly app = input.required<AppSettings>();
  readonly loggedInUser = input.required<AuthenticatedPerson>();
  /** Initially enables all settings, instead of showing the person's current ones. */
  readonly useDefaults = input(false);
  readonly overlay = inject<OverlayRef<PrivacySettings>>(OverlayRef);

  protected readonly choices = computed(() =>
    CHOICES.filter((choice) => choice.isOffered(this.app(), this.loggedInUser())),
  );
  protected readonly form = inject(NonNullableFormBuilder).group({
    profileVisible: true,
    chatEnabled: true,
    acceptsVideoCalls: true,
    meetingBookingEnabled: true,
    businessCardsEnabled: true,
  });

  ngOnInit(): void {
    if (!this.useDefaults()) this.form.patchValue(privacySettingsOf(this.loggedInUser()));
  }
}
