import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { FormGroupDirective, ReactiveFormsModule, type FormControl } from '@angular/forms';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';
import { RichTextEditorComponent } from '@shared/rich-text-editor/rich-text-editor.component';

/** A label, an input and an error line for the control at `path` in the enclosing form. */
@Component({
  selector: 'pv-profile-field',
  imports: [FormFieldErrorsComponent, ReactiveFormsModule, RichTextEditorComponent],
  template: `
    @switch (kind()) {
      @case ('paragraph') {
        <span>{{ label() }}</span>
        <pv-rich-text-editor [label]="label()" [toolbar]="false" [formControl]="control()" />
      }
      @case ('text') {
        <label [for]="id()" [class.required]="required()"><ng-content />{{ label() }}</label>
        <input
          class="pv-input"
          type="text"
          dir="auto"
          [id]="id()"
          [formControl]="control()"
          [readonly]="readonly()"
          [attr.autocomplete]="autocomplete()"
          [attr.inputmode]="keyboard()"
          [attr.aria-required]="required() || null"
        />
      }
      @default {
        <span>{{ label() }}</span>
      }
    }
    <pv-form-control-error [controlName]="path()" />
  `,
  styles: `
    @use 'forms';

    label {
      display: flex;
      align-items: center;
    }

    // Without this, a right-to-left page would reverse the groups of digits in a phone number.
    input[inputmode] {
      unicode-bidi: plaintext;
    }

    .required {
      @include forms.required;
    }
  `,
  host: { class: 'pv-field' },
})
export class ProfileFieldComponent {
  readonly path = input.required<string>();
  /** Already translated. */
  readonly label = input.required<string>();
  /** "text" or "paragraph". For any other kind, only the label is shown. */
  readonly kind = input('text');
  readonly required = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly autocomplete = input('off');
  readonly keyboard = input<'url' | 'tel'>();

  private readonly form = inject(FormGroupDirective);

  protected readonly id = computed(() => `profile-${this.path()}`);
  protected readonly control = computed(() => this.form.control.get(this.path()) as FormControl<string>);
}
