import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';

/** A borderless button of a notes bar. While its work is under way it is disabled and a spinner takes the icon's place. */
@Component({
  selector: 'pv-note-action',
  imports: [LoadingSpinnerComponent, TranslatePipe],
  template: `
    <button type="button" [disabled]="busy()" [attr.aria-busy]="busy()" (click)="pressed.emit()">
      @if (busy()) {
        <pv-loading-spinner inline aria-hidden="true" />
      } @else if (icon()) {
        <span class="material-icons" aria-hidden="true" [class.pv-mirror]="pointsBack()">{{ icon() }}</span>
      }
      {{ label() | translate }}
    </button>
  `,
  styleUrl: './note-action.component.scss',
})
export class NoteActionComponent {
  readonly label = input.required<string>();
  readonly icon = input<string>();
  readonly pointsBack = input(false);
  readonly busy = input(false);
  readonly pressed = output();
}
