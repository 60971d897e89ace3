import { Component, computed, DestroyRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule, type FormControl } from '@angular/forms';
import { cssColor } from '@core/app/branding/css-color';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { setDirtyValue, controlValue } from './control-value';

@Component({
  selector: 'pv-color-picker',
  imports: [ReactiveFormsModule, TranslatePipe],
  template: `
    <span class="swatch" [style.background]="color()"></span>
    <input
      class="pv-input"
      autocapitalize="off"
      autocomplete="off"
      spellcheck="false"
      [attr.aria-label]="label() | translate"
      [placeholder]="'COLOR_PICKER_PLACEHOLDER' | translate"
      [formControl]="control()"
    />
    <button type="button" [attr.aria-label]="'COLOR_PICKER_PLACEHOLDER' | translate" (click)="openPalette($event)">
      <span class="material-icons" aria-hidden="true">colorize</span>
    </button>
  `,
  styles: `
    :host {
      display: grid;
      grid-template: 55px / 80px minmax(0, 1fr) 55px;
      overflow: hidden;
      border: 1px solid var(--pv-control-border-color);
      border-radius: var(--pv-radius-small);
    }

    .swatch {
      border-inline-end: 1px solid var(--pv-divider-color);
      background: repeating-conic-gradient(var(--pv-divider-color) 0 25%, transparent 0 50%) 0 0 / 16px 16px;
    }

    input {
      border: 0;
      border-radius: 0;
    }

    button {
      display: grid;
      place-items: center;
      background: var(--pv-accent-color);
      color: var(--pv-text-on-accent-color);

      &:focus-visible {
        outline-color: currentColor;
        outline-offset: -5px;
      }
    }
  `,
})
export class ColorPickerComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly overlays = inject(OverlayService);

  readonly control = input.required<FormControl<string | null>>();
  readonly label = input.required<string>();

  private readonly value = controlValue(this.control);
  protected readonly color = computed(() => cssColor(this.value()));

  protected openPalette(event: Event): void {
    this.overlays
      .openPopover({
        component: () => import('./color-palette.component').then((m) => m.ColorPaletteComponent),
        inputs: { color: this.color() },
        label: this.label(),
        cssClass: 'pv-popover-fit',
        event,
      })
      .pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef))
      .subscribe((color) => setDirtyValue(this.control(), color));
  }
}
