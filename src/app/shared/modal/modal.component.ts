import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The header and the body of a modal. To let the close button close the modal, handle `closeClicked`. */
@Component({
  selector: 'pv-modal',
  imports: [TranslatePipe],
  template: `
    <div class="modal__header">
      @if (icon()) {
        <span class="material-icons modal__icon" aria-hidden="true">{{ icon() }}</span>
      }
      <h2 class="modal__title">{{ hasLiteralHeader() ? header() : (header() | translate) }}</h2>
      @if (canClose()) {
        <button
          type="button"
          class="pv-icon-button"
          [attr.aria-label]="'SHARED_CLOSE' | translate"
          (click)="closeClicked.emit()"
        >
          <span class="material-icons" aria-hidden="true">close</span>
        </button>
      }
    </div>
    <ng-content />
  `,
  styleUrl: './modal.component.scss',
})
export class ModalComponent {
  readonly header = input.required<string>();
  /** Set if `header` is the text itself, not a translation key. */
  readonly hasLiteralHeader = input(false);
  readonly icon = input<string>();
  readonly canClose = input(true);
  readonly closeClicked = output();
}
