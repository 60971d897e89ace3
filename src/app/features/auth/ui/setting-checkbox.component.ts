import { Component, input } from '@angular/core';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * A checkbox with a label and, below it, an optional explanation. The label and the explanation are translation keys.
 */
@Component({
  selector: 'pv-setting-checkbox',
  imports: [ReactiveFormsModule, TranslatePipe],
  template: `
    <label [class.explained]="hint()">
      <input type="checkbox" [formControl]="control()" />
      <span>
        {{ label() | translate }}
        @if (hint(); as hint) {
          <span class="pv-muted">{{ hint | translate }}</span>
        }
      </span>
    </label>
  `,
  styles: `
    @use 'forms';

    label {
      display: flex;
      align-items: center;
      gap: var(--pv-space-3);
      min-block-size: var(--pv-touch-target);
      font-size: var(--pv-font-small);
      cursor: pointer;

      &:has(:disabled) {
        color: var(--pv-muted-text-color);
        cursor: default;
      }
    }

    .explained {
      align-items: start;
      padding-block: var(--pv-space-2);
      font-size: var(--pv-font-body);
      font-weight: var(--pv-weight-medium);
    }

    input {
      @include forms.checkbox-or-radio;
    }

    .pv-muted {
      display: block;
      font-weight: 400;
    }
  `,
})
export class SettingCheckboxComponent {
  readonly control = input.required<FormControl<boolean>>();
  readonly label = input.required<string>();
  readonly hint = input<string>();
}
