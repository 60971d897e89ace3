import { Component, inject, input } from '@angular/core';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { ModalComponent } from '@shared/modal/modal.component';
import { OutgoingMessagesComponent } from '@shared/outgoing-messages/outgoing-messages.component';
import type { QandaSession } from '../data/qanda.model';
import { QandaService } from '../data/qanda.service';
import { AskQuestionFormComponent } from './ask-question-form/ask-question-form.component';

@Component({
  selector: 'pv-qanda-ask-question-mobile-dialog',
  imports: [AskQuestionFormComponent, ModalComponent, OutgoingMessagesComponent],
  template: `
    <pv-modal header="QANDA_ASK_QUESTION_HEADER" (closeClicked)="overlay.close()">
      <!-- Repeats the page's list of pending questions, because the dialog covers that list. -->
      <pv-outgoing-messages [messages]="drafts.inFlight(qanda().id)" />
      <pv-qanda-ask-question-form [qanda]="qanda()" (submitQuestion)="overlay.close(true)" />
    </pv-modal>
  `,
  styles: `
    pv-modal {
      --pv-modal-header-background: var(--pv-primary-color);
      --pv-modal-header-color: var(--pv-text-on-primary-color);
    }

    pv-outgoing-messages {
      padding-inline: var(--pv-space-5);
    }

    pv-qanda-ask-question-form {
      --submit-alignment: stretch;

      overflow: auto;
      scroll-padding-block-end: 5rem;
    }
  `,
})
export class AskQuestionDialogComponent {
  protected readonly drafts = inject(QandaService).drafts;
  readonly overlay = inject<OverlayRef<true>>(OverlayRef);
  readonly qanda = input.required<QandaSession>();
}
