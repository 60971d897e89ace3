import { Component, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { OverlayRef } from '@core/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/form-field-errors/form-field-errors.component';
import { GamificationModalTemplateComponent } from '../gamification-modal-template/gamification-modal-template.component';

/** Closes with the code as typed, or with `true` when a visitor wants to log in. */
@Component({
  selector: 'pv-submit-code-modal',
  imports: [
    FormFieldErrorsComponent,
    GamificationModalTemplateComponent,
    IonButton,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  templateUrl: './submit-code-modal.component.html',
  styles: `
    .code {
      inline-size: 100%;
    }

    input {
      margin-block-end: var(--pv-space-1);
      font-size: var(--pv-font-title);
      letter-spacing: 0.06em;
      text-align: center;
    }
  `,
})
export class SubmitCodeModalComponent implements OnInit {
  readonly overlay = inject<OverlayRef<string | true>>(OverlayRef);
  readonly isAuthenticated = input.required<boolean>();
  readonly initialCode = input('');

  protected readonly form = new FormGroup({
    code: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });

  ngOnInit(): void {
    this.form.setValue({ code: this.initialCode() });
  }

  protected onSubmit(): void {
    if (this.form.valid) this.overlay.close(this.form.getRawValue().code);
  }
}
