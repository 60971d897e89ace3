import {
  afterNextRender,
  Component,
  inject,
  input,
  output,
  viewChild,
  type ElementRef,
  type OnDestroy,
  type OnInit,
} from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { CurrentLoginService } from '@core/authentication/current-login.service';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/form-field-errors/form-field-errors.component';
import type { QandaSession } from '../../data/qanda.model';
import { QandaService } from '../../data/qanda.service';

const MAX_QUESTION_LENGTH = 512;

@Component({
  selector: 'pv-qanda-ask-question-form',
  imports: [FormFieldErrorsComponent, IonButton, ReactiveFormsModule, TranslatePipe],
  templateUrl: './ask-question-form.component.html',
  styleUrl: './ask-question-form.component.scss',
})
export class AskQuestionFormComponent implements OnInit, OnDestroy {
  private readonly field = viewChild.required<ElementRef<HTMLElement>>('field');
  private readonly isSameLogin = inject(CurrentLoginService).mark();
  private readonly qandaService = inject(QandaService);
  private isSubmitted = false;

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

  // A gesture or a tap beside the dialog closes it under someone who is typing.
  ngOnDestroy(): void {
    if (this.isSubmitted || !this.isSameLogin()) return;
    this.qandaService.keepDraft(this.qanda().id, this.form.getRawValue().question);
  }

  /** The button has just gone dead under the user's thumb, so the reason cannot wait until they leave the field. */
  protected revealExcess(): void {
    const { question } = this.form.controls;
    if (question.hasError('maxlength')) question.markAsTouched();
  }

  protected submit(): void {
    if (!this.form.valid) return;
    this.isSubmitted = true;
    this.submitQuestion.emit(this.form.getRawValue().question);
  }
}
