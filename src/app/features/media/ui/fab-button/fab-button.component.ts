import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A round icon with a count next to it. If `interactive` is set, the icon is a toggle button. */
@Component({
  selector: 'pv-fab-button',
  imports: [TranslatePipe],
  template: `
    @if (interactive()) {
      <button
        type="button"
        class="circle"
        [attr.aria-label]="name() | translate"
        [attr.aria-pressed]="!inactive()"
        (click)="clicked.emit()"
      >
        <span class="material-icons" aria-hidden="true">{{ (inactive() && inactiveIcon()) || icon() }}</span>
      </button>
    } @else {
      <span class="circle" role="img" [attr.aria-label]="name() | translate">
        <span class="material-icons" aria-hidden="true">{{ icon() }}</span>
      </span>
    }
    {{ label() }}
  `,
  styleUrl: './fab-button.component.scss',
})
export class FabButtonComponent {
  /** The accessible name, as a translation key. */
  readonly name = input.required<string>();
  readonly icon = input.required<string>();
  readonly label = input.required<number>();
  readonly inactiveIcon = input<string>();
  readonly inactive = input(false);
  readonly interactive = input(true);
  readonly clicked = output();
}
