import { Component, input, output } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthFieldComponent } from '../auth-field/auth-field.component';
import { ButtonLoadingSpinnerComponent } from '../button-loading-spinner.component';
import { createPasswordControls, PASSWORD_VALIDATION_MESSAGES } from '../password-controls';
import { PasswordRequirementsComponent } from '../password-requirements/password-requirements.component';

@Component({
  selector: 'pv-password-reset-form',
  imports: [
    AuthFieldComponent,
    ButtonLoadingSpinnerComponent,
    IonButton,
    PasswordRequirementsComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  templateUrl: './password-reset-form.component.html',
  styleUrl: './password-reset-form.component.scss',
})
export class PasswordResetFormComponent {
  readonly submitting = input(false);
  readonly submitPasswordReset = output<string>();
  readonly submitCancel = output();

  protected readonly messages = PASSWORD_VALIDATION_MESSAGES;
  protected readonly form = new FormGroup(createPasswordControls());

  protected submit(): void {
    if (this.form.valid && !this.submitting()) this.submitPasswordReset.emit(this.form.controls.password.value);
  }
}
