import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
  type Signal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormGroupDirective, NonNullableFormBuilder, ReactiveFormsModule, Validators } from '@angular/forms';
import type { AppLanguage, AppSettings } from '@core/app/app-settings.model';
import type { ColorShade } from '@core/app/branding/palette';
import type { MfaQrCode } from '@core/authentication/mfa.model';
import { mayTakeFocus } from '@core/interaction/may-take-focus';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { FormFieldErrorsComponent } from '@shared/forms/form-field-errors.component';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { LottieComponent } from '@shared/lottie/lottie.component';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { PoweredByComponent } from '@shared/powered-by/powered-by.component';
import { interval, map, of, startWith, switchMap, take, takeWhile, timer } from 'rxjs';
import { LoginStep } from '../../data/login/login-step';
import type { LoginDraft } from '../../data/login/login.selectors';
import { AuthFieldComponent } from '../auth-field/auth-field.component';
import { ButtonLoadingSpinnerComponent } from '../button-loading-spinner.component';
import { MfaQrDisplayComponent } from '../mfa-qr-display/mfa-qr-display.component';
import { MfaValidateComponent } from '../mfa-validate.component';
import { createPasswordControls, PASSWORD_VALIDATION_MESSAGES } from '../password-controls';
import { PasswordRequirementsComponent } from '../password-requirements/password-requirements.component';
import { createCodeForm } from '../segmented-input/code-form';
import { SettingCheckboxComponent } from '../setting-checkbox.component';
import { layoutOf } from './login-step-layouts';

const SLOW_REQUEST_MS = 2000;
const FOCUS_RETRY_MS = 50;
const FOCUS_RETRIES = 40;
const STEPS_WITHOUT_CANCEL = [LoginStep.CheckEmail, LoginStep.MfaPromptEmail, LoginStep.MfaPromptOptional];

/** Whether the state has been true for the given time. */
function persistsFor(state: Signal<boolean>, milliseconds: number): Signal<boolean> {
  const persists$ = toObservable(state).pipe(
    switchMap((isTrue) =>
      isTrue
        ? timer(milliseconds).pipe(
            map(() => true),
            startWith(false),
          )
        : of(false),
    ),
  );
  return toSignal(persists$, { initialValue: false });
}

/** One form for every step of the login. Only the current step's controls are enabled. */
@Component({
  selector: 'pv-login-form',
  imports: [
    AuthFieldComponent,
    ButtonLoadingSpinnerComponent,
    FormFieldErrorsComponent,
    IonButton,
    LoadingSpinnerComponent,
    LoadStateComponent,
    LottieComponent,
    MfaQrDisplayComponent,
    MfaValidateComponent,
    PasswordRequirementsComponent,
    PoweredByComponent,
    ReactiveFormsModule,
    SettingCheckboxComponent,
    TranslatePipe,
    UnlessBrokenPipe,
  ],
  templateUrl: './login-form.component.html',
  styleUrl: './login-form.component.scss',
})
export class LoginFormComponent {
  readonly loginStep = input.required<LoginStep>();
  readonly submitting = input(false);
  /**
   * Whether a request is pending that is retried automatically. Only then may the "waiting" message replace the form.
   */
  readonly willRetry = input(false);
  /** Whether a dialog shows the reason why the server has rejected a request. */
  readonly isErrorOpen = input(false);
  readonly draft = input<LoginDraft>();
  readonly mfaQrCode = input<MfaQrCode>();
  readonly mfaQrFailed = input(false);
  readonly passwordVisible = input(false);
  readonly hasHitServerError = input(false);
  /** The e-mail address of a logged-in user who has not verified the address yet. */
  readonly knownEmail = input<string>();
  readonly initialLanguage = input.required<string>();
  readonly languages = input<readonly AppLanguage[]>([]);
  readonly appPrivacy = input.required<AppSettings['privacy']>();
  readonly appMfaSecurity = input<AppSettings['mfa_security']>();
  readonly showPoweredByLogo = input(false);
  /** Pass the shade of the card's text, so that the logo matches it. */
  readonly logoShade = input<ColorShade>('dark');
  readonly bannerImage = input<string | null>();
  readonly isPortalApp = input(false);
  readonly isContainerApp = input(false);

  readonly submitPasscode = output<string>();
  readonly submitCheckEmail = output<string>();
  readonly submitLogin = output<{ email: string; password: string }>();
  readonly submitRegistration = output<{ email: string; password: string; firstName: string; lastName: string }>();
  readonly submitRequestVerificationEmail = output<string>();
  readonly submitPasswordReset = output<string>();
  readonly submitMfaCalibrate = output<{ mfaCode: string }>();
  readonly submitMfaValidate = output<{ mfaCode: string; mfaTrust: boolean }>();
  readonly mfaGoToSetupStep = output();
  readonly mfaGoToCalibrateStep = output();
  readonly mfaSendEmail = output();
  readonly mfaDismissPrompt = output<boolean>();
  readonly mfaResendEmailCode = output();
  readonly mfaLost = output();
  readonly startAgain = output();
  readonly cancelLogin = output();
  readonly backToPortal = output();
  readonly backToContainer = output();
  readonly togglePasswordVisibility = output();
  readonly selectLanguage = output<string>();

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly formDirective = viewChild(FormGroupDirective);

  protected readonly Step = LoginStep;
  protected readonly messages = PASSWORD_VALIDATION_MESSAGES;
  protected readonly form = inject(NonNullableFormBuilder).group({
    passcode: ['', Validators.required],
    email: ['', [Validators.required, Validators.email]],
    ...createPasswordControls(),
    firstName: ['', Validators.required],
    lastName: ['', Validators.required],
    mfaCode: createCodeForm(),
    mfaTrust: false,
  });

  protected readonly layout = computed(() => layoutOf(this.loginStep(), this.appPrivacy()));
  protected readonly emailEditable = signal(true);
  protected readonly canCancel = computed(
    () => this.appPrivacy() !== 'public' && !STEPS_WITHOUT_CANCEL.includes(this.loginStep()),
  );

  // In a step without fields, the whole group is disabled. Its status is then not "VALID", but the user may submit the
  // step.
  protected readonly isInvalid = toSignal(this.form.statusChanges.pipe(map((status) => status === 'INVALID')), {
    initialValue: true,
  });

  private readonly isSlow = persistsFor(this.willRetry, SLOW_REQUEST_MS);

  protected readonly view = computed(() => {
    if (this.willRetry() && this.isSlow() && !this.isErrorOpen()) return 'waiting';
    if (this.hasHitServerError()) return 'failure';
    return this.loginStep() === LoginStep.Loading ? 'loading' : 'form';
  });

  constructor() {
    effect(() => {
      const step = this.loginStep();
      untracked(() => this.startStep(step));
    });
    afterRenderEffect((onCleanup) => {
      this.loginStep();
      if (this.view() !== 'form') return;
      // Retries, because just after startup, the app's layout is still invisible, and nothing in it can take the focus.
      const attempts = interval(FOCUS_RETRY_MS)
        .pipe(
          take(FOCUS_RETRIES),
          startWith(0),
          takeWhile(() => !this.focusStep()),
        )
        .subscribe();
      onCleanup(() => attempts.unsubscribe());
    });
  }

  protected submit(): void {
    if (this.form.invalid || this.submitting()) return;
    const { passcode, email, password, firstName, lastName, mfaTrust, mfaCode: cells } = this.form.getRawValue();
    const mfaCode = cells.join('');
    const submitters: Partial<Record<LoginStep, () => void>> = {
      [LoginStep.EnterPasscode]: () => this.submitPasscode.emit(passcode.trim()),
      [LoginStep.CheckEmail]: () => this.submitCheckEmail.emit(email),
      [LoginStep.Login]: () => this.submitLogin.emit({ email, password }),
      [LoginStep.Register]: () => this.submitRegistration.emit({ email, password, firstName, lastName }),
      [LoginStep.VerifyEmail]: () => this.submitRequestVerificationEmail.emit(email),
      [LoginStep.MfaPromptOptional]: () => this.mfaGoToSetupStep.emit(),
      [LoginStep.MfaPromptEmail]: () => this.mfaSendEmail.emit(),
      [LoginStep.MfaSetup]: () => this.mfaGoToCalibrateStep.emit(),
      [LoginStep.MfaCalibrate]: () => this.submitMfaCalibrate.emit({ mfaCode }),
      [LoginStep.MfaValidate]: () => this.submitMfaValidate.emit({ mfaCode, mfaTrust }),
      [LoginStep.MfaEmailValidate]: () => this.submitMfaValidate.emit({ mfaCode, mfaTrust }),
    };
    submitters[this.loginStep()]?.();
  }

  /** Keeps only the e-mail address of the previous step, and only if that step showed it. */
  private startStep(step: LoginStep): void {
    const previousEmail = this.form.controls.email.enabled ? this.form.controls.email.value : '';
    const draft = step === LoginStep.CheckEmail || step === LoginStep.Register ? this.draft() : undefined;
    const email = previousEmail || (step === LoginStep.VerifyEmail ? this.knownEmail() : draft?.email) || '';
    if (this.formDirective()?.submitted) this.formDirective()?.resetForm();
    this.form.reset({ ...draft, email });
    this.emailEditable.set(step === LoginStep.CheckEmail || !email);

    const fields: string[] = this.layout().fields;
    for (const [name, control] of Object.entries(this.form.controls)) {
      if (fields.includes(name)) control.enable();
      else control.disable();
    }
  }

  /**
   * Focuses the step's first field or, without a field, the form, because the button that had the focus may have been
   * removed. Returns `false` if the caller should try again.
   */
  private focusStep(): boolean {
    if (!mayTakeFocus()) return true;
    // Returns `false` while a menu or dialog is open, so that the caller retries. A closing dialog would take the focus
    // back, and the empty field would show an error.
    if (document.querySelector('ion-menu.show-menu, ion-modal:not(.overlay-hidden)')) return false;
    const form = this.host.querySelector('form');
    const target = form?.querySelector<HTMLElement>('input:not([readonly])') ?? form;
    target?.focus();
    if (document.activeElement !== target) return false;
    // If the user leaves this field without typing, the empty field shows no error, because the app has focused it, not
    // the user.
    target?.addEventListener('focusout', () => this.form.pristine && this.form.markAsUntouched(), { once: true });
    return true;
  }
}
