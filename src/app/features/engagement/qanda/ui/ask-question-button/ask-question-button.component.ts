import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'pv-qanda-ask-question-button',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      [class.limited]="questionLimitReached()"
      [disabled]="questionLimitReached() || waiting()"
      [attr.aria-expanded]="askQuestionExpanded()"
      (click)="toggleAskQuestion.emit()"
    >
      @if (questionLimitReached()) {
        {{ 'QANDA_ASK_QUESTION_BUTTON_LIMITED' | translate }}
      } @else {
        {{ 'QANDA_ASK_QUESTION_BUTTON_AUTHED' | translate }}
        <span class="material-icons" aria-hidden="true">{{ askQuestionExpanded() ? 'close' : 'help' }}</span>
      }
    </button>
  `,
  styleUrl: './ask-question-button.component.scss',
})
export class AskQuestionButtonComponent {
  readonly questionLimitReached = input.required<boolean>();
  /** Whether the form below the button is open. Absent if the button opens a dialog instead. */
  readonly askQuestionExpanded = input<boolean>();
  readonly waiting = input(false);
  readonly toggleAskQuestion = output();
}
