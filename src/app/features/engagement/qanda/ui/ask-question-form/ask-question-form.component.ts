import { afterNextRender, Component, input, output, viewChild, type ElementRef, type OnInit } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/form-field-errors/form-field-errors.component';
import type { QandaSession } from '../../data/qanda.model';

const MAX_QUESTION_LENGTH = 512;

@Component({
  selector: 'pv-qanda-ask-question-form',
  imports: [FormFieldErrorsComponent, IonButton, ReactiveFormsModule, TranslatePipe],
  templateUrl: './ask-question-form.component.html',
  styleUrl: './ask-question-form.component.scss',
})
export class AskQuestionFormComponent implements OnInit {
  private readonly field = viewChild.required<ElementRef<HTMLElement>>('field');

  readonly qanda = input.required<QandaSession>();
  /** The text to start with. */
  readonly draft = input('');
  /** Exactly as typed. */
  readonly submitQuestion = output<string>();

  protected readonly form = new FormGroup({
    question: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.maxLength(MAX_QUESTION_LENGTH)],
    }),
  });

  constructor() {
    afterNextRender(() => this.field().nativeElement.focus({ preventScroll: true }));
  }

  ngOnInit(): void {
    this.form.setValue({ question: this.draft() });
  }

  /** The button has just gone dead under the user's thumb, so the reason cannot wait until they leave the field. */
  protected revealExcess(): void {
    const { question } = this.form.controls;
    if (question.hasError('maxlength')) question.markAsTouched();
  }

  protected submit(): void {
    if (this.form.valid) this.submitQuestion.emit(this.form.getRawValue().question);
  }
}
