import { Component, input, output } from '@angular/core';

/** A button that looks like a text field, for a value that the user selects in a dialog. */
@Component({
  selector: 'pv-field-button',
  template: `
    <button type="button" class="pv-field" [disabled]="disabled()" [attr.aria-busy]="busy()" (click)="clicked.emit()">
      <span>{{ label() }}</span>
      <span class="pv-input" [class.pv-skeleton]="busy()" [class.empty]="!value()">
        <bdi class="pv-truncate">{{ value() || placeholder() }}</bdi>
        <span class="material-icons" aria-hidden="true">schedule</span>
      </span>
    </button>
  `,
  styleUrl: './field-button.component.scss',
})
export class FieldButtonComponent {
  readonly label = input.required<string>();
  readonly value = input('');
  readonly placeholder = input('');
  readonly disabled = input(false);
  /** Set while the dialog that this button opens is loading or open. */
  readonly busy = input(false);
  readonly clicked = output();
}
