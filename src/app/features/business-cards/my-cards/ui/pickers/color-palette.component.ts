import { Component, inject, input, linkedSignal } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { colord } from 'colord';

// prettier-ignore
const PALETTE = [
  '#ffffff', '#f4ecdc', '#d9b873', '#94a3b8', '#334155', '#111827',
  '#b91c1c', '#c2410c', '#b45309', '#4d7c0f', '#15803d', '#0f766e',
  '#0e7490', '#1d4ed8', '#1e3a8a', '#6d28d9', '#a21caf', '#be185d',
];

/** A few colours that suit a card, and the browser's colour picker for all other colours. */
@Component({
  selector: 'pv-color-palette',
  imports: [IonButton, TranslatePipe],
  template: `
    @for (color of palette; track color) {
      <button
        type="button"
        [style.background]="color"
        [attr.aria-label]="color"
        [attr.aria-pressed]="color === selectedColor()"
        (click)="selectedColor.set(color)"
      ></button>
    }
    <input
      #free
      type="color"
      dir="ltr"
      class="pv-input"
      [attr.aria-label]="'COLOR_PICKER_PLACEHOLDER' | translate"
      [value]="selectedColor()"
      (input)="selectedColor.set(free.value)"
    />
    <ion-button color="accent" fill="clear" (click)="overlay.close()">{{
      'COLOR_PICKER_CANCEL' | translate
    }}</ion-button>
    <ion-button color="accent" (click)="overlay.close(selectedColor())">{{
      'COLOR_PICKER_ACCEPT' | translate
    }}</ion-button>
  `,
  styles: `
    @use 'colours';

    :host {
      display: grid;
      grid-template-columns: repeat(6, 36px);
      gap: var(--pv-space-2);
      padding: var(--pv-space-4);
    }

    button {
      aspect-ratio: 1;
      border: 1px solid var(--pv-divider-color);
      border-radius: 50%;
      forced-color-adjust: none;
    }

    [aria-pressed='true'] {
      box-shadow:
        0 0 0 2px var(--pv-card-background),
        0 0 0 4px colours.on-card(accent);
    }

    input {
      grid-column: span 6;
      margin-block: var(--pv-space-1);
      padding: 0;
      padding-inline: var(--pv-space-1) 75%;
      border: 0;
      background: linear-gradient(90deg, #ef4444 25%, #f59e0b, #84cc16, #06b6d4, #3b82f6, #a855f7, #ec4899);
      cursor: pointer;
    }

    ion-button {
      grid-column: span 3;
    }
  `,
})
export class ColorPaletteComponent {
  readonly color = input<string>();
  readonly overlay = inject<OverlayRef<string>>(OverlayRef);

  protected readonly palette = PALETTE;
  protected readonly selectedColor = linkedSignal(() =>
    colord(this.color() ?? '#ffffff')
      .alpha(1)
      .toHex(),
  );
}
