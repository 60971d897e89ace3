import { Component, inject, input } from '@angular/core';
import { OverlayRef } from '@core/dialogs/overlay-ref';
import { ModalComponent } from '@shared/modal/modal.component';
import type { QandaSession } from '../../data/qanda.model';
import { AskQuestionFormComponent } from '../ask-question-form/ask-question-form.component';

@Component({
  selector: 'pv-qanda-ask-question-mobile-dialog',
  imports: [AskQuestionFormComponent, ModalComponent],
  template: `
    <pv-modal header="QANDA_ASK_QUESTION_HEADER" (closeClicked)="overlay.close()">
      <pv-qanda-ask-question-form [qanda]="qanda()" (submitQuestion)="overlay.close(true)" />
    </pv-modal>
  `,
  styles: `
    pv-modal {
      --pv-modal-header-background: var(--pv-primary-color);
      --pv-modal-header-color: var(--pv-text-on-primary-color);
    }

    pv-qanda-ask-question-form {
      --submit-alignment: stretch;

      overflow: auto;
      scroll-padding-block-end: 5rem;
    }
  `,
})
export class AskQuestionDialogComponent {
  readonly overlay = inject<OverlayRef<true>>(OverlayRef);
  readonly qanda = input.required<QandaSession>();
}
