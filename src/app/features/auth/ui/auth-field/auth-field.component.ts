import { Component, computed, input } from '@angular/core';
import { ControlContainer, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';

/**
 * A required field of the enclosing form. A projected button appears inside the input. Other projected content replaces
 * the error line.
 */
@Component({
  selector: 'pv-auth-field',
  imports: [FormFieldErrorsComponent, ReactiveFormsModule, TranslatePipe],
  viewProviders: [{ provide: ControlContainer, useExisting: FormGroupDirective }],
  template: `
    <label [for]="id()">{{ label() | translate }}</label>
    <div class="box">
      <input
        class="pv-input"
        aria-required="true"
        [id]="id()"
        [type]="type()"
        [formControlName]="controlName()"
        [readonly]="readonly()"
        [attr.name]="controlName()"
        [attr.autocomplete]="autocomplete()"
        [attr.autocapitalize]="isName() ? null : 'none'"
        [attr.autocorrect]="isName() ? null : 'off'"
        [attr.spellcheck]="isName() ? null : false"
      />
      <ng-content select="button" />
    </div>
    <ng-content>
      <pv-form-control-error [controlName]="controlName()" [validationMessages]="validationMessages()" />
    </ng-content>
  `,
  styleUrl: './auth-field.component.scss',
  host: { class: 'pv-field' },
})
export class AuthFieldComponent {
  readonly controlName = input.required<string>();
  readonly label = input.required<string>();
  readonly type = input<'text' | 'email' | 'password'>('text');
  readonly autocomplete = input('off');
  readonly readonly = input(false);
  readonly validationMessages = input<Record<string, string>>();

  protected readonly id = computed(() => `auth-${this.controlName()}`);
  /** Devices may autocorrect and capitalise names. All other values must stay exactly as typed. */
  protected readonly isName = computed(() => this.autocomplete().endsWith('-name'));
}
