import { afterNextRender, Component, inject, input, output, viewChild, type ElementRef } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';
import type { QandaSession } from '../../data/qanda.model';
import { QandaService } from '../../data/qanda.service';

const MAX_QUESTION_LENGTH = 512;

/** The field for a question. Restores an unsent draft. */
@Component({
  selector: 'pv-qanda-ask-question-form',
  imports: [FormFieldErrorsComponent, IonButton, ReactiveFormsModule, TranslatePipe],
  templateUrl: './ask-question-form.component.html',
  styleUrl: './ask-question-form.component.scss',
})
export class AskQuestionFormComponent {
  private readonly field = viewChild.required<ElementRef<HTMLElement>>('field');

  readonly qanda = input.required<QandaSession>();
  readonly submitQuestion = output();

  protected readonly form = new FormGroup({
    question: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.maxLength(MAX_QUESTION_LENGTH)],
    }),
  });

  constructor() {
    inject(QandaService).drafts.bindControl(this.form.controls.question, () => this.qanda().id);
    afterNextRender(() => this.field().nativeElement.focus({ preventScroll: true }));
  }

  /**
   * If the question becomes too long, shows the error while the user types, not only on blur. The error explains why
   * the submit button has just been disabled.
   */
  protected showLengthError(): void {
    const { question } = this.form.controls;
    if (question.hasError('maxlength')) question.markAsTouched();
  }

  protected submit(): void {
    if (this.form.valid) this.submitQuestion.emit();
  }
}
