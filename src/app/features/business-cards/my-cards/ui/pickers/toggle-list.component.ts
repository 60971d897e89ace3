import { Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { toggled } from '@core/util/collections/toggled';
import { TranslatePipe } from '@ngx-translate/core';
import { setDirtyValue, controlValue } from './control-value';

export interface ToggleListOption {
  label: string;
  value: string;
}

@Component({
  selector: 'pv-toggle-list',
  imports: [TranslatePipe],
  template: `
    @for (option of options(); track option.value) {
      <button type="button" [attr.aria-pressed]="isSelected(option)" (click)="toggleOption(option)">
        {{ option.label | translate }}
        @if (isSelected(option)) {
          <span class="material-icons" aria-hidden="true">check_circle</span>
        }
      </button>
    }
  `,
  styles: `
    @use 'colours';

    :host {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: var(--pv-space-2);

      @media (width <= 992px) {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }

    button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-block-size: var(--pv-touch-target);
      padding-inline: var(--pv-space-3);
      border: 1px solid colours.on-card(accent);
      border-radius: var(--pv-radius-small);
      font-size: var(--pv-font-small);
      font-weight: var(--pv-weight-medium);
      text-align: start;
      transition: background var(--pv-motion-fast);
    }

    [aria-pressed='true'] {
      background: var(--pv-accent-color);
      color: var(--pv-text-on-accent-color);
    }

    .material-icons {
      font-size: 18px;
    }
  `,
})
export class ToggleListComponent {
  readonly control = input.required<FormControl<string[]>>();
  readonly options = input.required<ToggleListOption[]>();

  private readonly values = controlValue(this.control);

  protected isSelected({ value }: ToggleListOption): boolean {
    return !!this.values()?.includes(value);
  }

  protected toggleOption({ value }: ToggleListOption): void {
    setDirtyValue(this.control(), [...toggled(new Set(this.values()), value)]);
  }
}
