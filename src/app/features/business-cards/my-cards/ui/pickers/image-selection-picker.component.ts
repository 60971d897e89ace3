import { Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { setDirtyValue, controlValue } from './control-value';

export interface ImageSelectionOption {
  label: string;
  /** The image's URL. Selecting the option sets the control to this value. Null: no image. */
  src: string | null;
}

@Component({
  selector: 'pv-image-selection-picker',
  imports: [TranslatePipe],
  template: `
    @for (option of options(); track option.label) {
      <button
        type="button"
        [style.aspect-ratio]="aspectRatio()"
        [attr.aria-pressed]="value() === option.src"
        (click)="setDirtyValue(control(), option.src)"
      >
        @if (option.src) {
          <img class="pv-fill" alt="" [src]="option.src" />
        }
        <span>{{ option.label | translate }}</span>
      </button>
    }
  `,
  styleUrl: './image-selection-picker.component.scss',
})
export class ImageSelectionPickerComponent {
  readonly control = input.required<FormControl<string | null>>();
  readonly options = input.required<ImageSelectionOption[]>();
  readonly aspectRatio = input('16 / 9');

  protected readonly setDirtyValue = setDirtyValue;
  protected readonly value = controlValue(this.control);
}
