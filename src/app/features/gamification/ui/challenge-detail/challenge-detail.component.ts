import { Component, computed, input, output, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { appendDimensions } from '@core/content/images/image-dimensions';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { BusyDirective } from '@shared/directives/busy.directive';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { attemptsLeft, formatCompletionDate } from '../../data/challenge-rules';
import { injectCodeDrafts } from '../../data/code-drafts';
import type { Challenge, ChallengeAttempt, ChallengeCompletion } from '../../data/gamification.model';

@Component({
  selector: 'pv-challenge-detail',
  imports: [
    BusyDirective,
    CompileHtmlDirective,
    FormFieldErrorsComponent,
    IonButton,
    ReactiveFormsModule,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './challenge-detail.component.html',
  styleUrl: './challenge-detail.component.scss',
  host: { class: 'pv-stack' },
})
export class ChallengeDetailComponent implements OnInit {
  readonly challenge = input.required<Challenge>();
  readonly challengeCompletion = input<ChallengeCompletion>();
  readonly challengeAttempts = input.required<ChallengeAttempt[]>();
  readonly isAuthenticated = input.required<boolean>();
  /** Set while a code is being submitted. */
  readonly submitting = input(false);

  readonly submitChallenge = output<{ code: string }>();
  readonly selectLogin = output();

  private readonly drafts = injectCodeDrafts();
  protected readonly form = new FormGroup({
    code: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });
  protected readonly attemptsLeft = computed(() => attemptsLeft(this.challenge(), this.challengeAttempts().length));
  protected readonly isOpen = computed(() => !this.challengeCompletion() && this.attemptsLeft() > 0);
  protected readonly formatCompletionDate = formatCompletionDate;

  constructor() {
    const { code } = this.form.controls;
    code.valueChanges.pipe(takeUntilDestroyed()).subscribe((typed) => this.drafts.set(this.challenge().id, typed, ''));
  }

  ngOnInit(): void {
    this.form.setValue({ code: this.drafts.get(this.challenge().id) ?? '' });
  }

  protected picture(image: string): string {
    return appendDimensions(image, 744, 744);
  }

  protected onSubmit(): void {
    if (this.form.valid && !this.submitting()) this.submitChallenge.emit(this.form.getRawValue());
  }
}
