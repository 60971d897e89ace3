import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CodeForm } from './segmented-input/code-form';
import { SegmentedInputComponent } from './segmented-input/segmented-input.component';

@Component({
  selector: 'pv-mfa-validate',
  imports: [SegmentedInputComponent, TranslatePipe],
  template: `
    @let heading = (isEmailCode() ? 'MFA_VALIDATE_HEADING_EMAIL' : 'MFA_VALIDATE_HEADING') | translate;
    <h1>{{ heading }}</h1>
    <p>{{ (isEmailCode() ? 'MFA_VALIDATE_MESSAGE_EMAIL' : 'MFA_VALIDATE_MESSAGE') | translate }}</p>
    <pv-segmented-input role="group" [attr.aria-label]="heading" [formArray]="formArray()" />
  `,
  styles: `
    p {
      margin-block: var(--pv-space-2) var(--pv-space-5);
      color: var(--pv-muted-text-color);
    }
  `,
})
export class MfaValidateComponent {
  readonly formArray = input.required<CodeForm>();
  readonly isEmailCode = input(false);
}
