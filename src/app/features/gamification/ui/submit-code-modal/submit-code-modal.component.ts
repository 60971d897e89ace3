import { Component, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';
import { injectCodeDrafts } from '../../data/code-drafts';
import { GamificationModalTemplateComponent } from '../gamification-modal-template/gamification-modal-template.component';

/** Closes with the entered code, or with `true` if a visitor wants to log in. */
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
export class SubmitCodeModalComponent {
  readonly overlay = inject<OverlayRef<string | true>>(OverlayRef);
  readonly isAuthenticated = input.required<boolean>();

  private readonly drafts = injectCodeDrafts();
  protected readonly form = new FormGroup({
    code: new FormControl(this.drafts.get('found') ?? '', { nonNullable: true, validators: Validators.required }),
  });

  constructor() {
    const { code } = this.form.controls;
    code.valueChanges.pipe(takeUntilDestroyed()).subscribe((typed) => this.drafts.set('found', typed, ''));
  }

  protected cancel(): void {
    this.drafts.delete('found');
    this.overlay.close();
  }

  protected onSubmit(): void {
    if (this.form.valid) this.overlay.close(this.form.getRawValue().code);
  }
}
