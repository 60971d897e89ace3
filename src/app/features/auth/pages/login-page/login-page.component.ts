import { CdkTrapFocus } from '@angular/cdk/a11y';
import { Component, computed, DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationSkipped, Router } from '@angular/router';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { determineShade } from '@core/app/branding/palette';
import { BannerFacadeService } from '@core/app/consent/banner-facade.service';
import { injectAppName } from '@core/app/current-app-name';
import { ContainerService } from '@core/app/environment/container.service';
import { I18nService } from '@core/app/i18n/i18n.service';
import { PortalService } from '@core/app/portal/portal.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { SafeHtmlDirective } from '@core/content/html/safe-html.directive';
import { WindowToken } from '@core/device/browser/window.token';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { ErrorDialogsService } from '@core/overlays/dialogs/error-dialogs.service';
import { becomesVisible$ } from '@core/util/streams/becomes-visible';
import { combineLatest, filter, from, fromEvent, merge } from 'rxjs';
import { LoginFacadeService } from '../../data/login/login-facade.service';
import { LoginStep } from '../../data/login/login-step';
import { LoginPageActions } from '../../data/login/login.actions';
import { entryStep } from '../../data/login/next-login-step';
import { LoginFormComponent } from '../../ui/login-form/login-form.component';
import { LoginIdentityProvidersComponent } from '../../ui/login-identity-providers/login-identity-providers.component';

/** The login's requests that are retried automatically after a network or server error. */
const RETRIED_REQUESTS = [
  AuthenticationActions.checkEmailAddress,
  AuthenticationActions.getAuthenticatedPerson,
  AuthenticationActions.login,
  AuthenticationActions.registerUser,
  AuthenticationActions.submitPasscode,
];

/**
 * The login's requests that only the user may retry, because a code works only once, and an e-mail would arrive twice.
 */
const REQUESTS_WITHOUT_RETRY = [
  AuthenticationActions.mfaCalibrate,
  AuthenticationActions.mfaSendEmail,
  AuthenticationActions.mfaValidate,
  AuthenticationActions.requestResetPassword,
  AuthenticationActions.requestVerificationEmail,
  AuthenticationActions.ssoExchangeToken,
];

@Component({
  selector: 'pv-login-page',
  imports: [CdkTrapFocus, LoginFormComponent, LoginIdentityProvidersComponent, SafeHtmlDirective],
  templateUrl: './login-page.component.html',
  styleUrl: './login-page.component.scss',
})
export class LoginPageComponent {
  private readonly appName = injectAppName();
  private readonly authentication = inject(AuthenticationFacadeService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialogs = inject(DialogService);
  private readonly i18n = inject(I18nService);
  private readonly portal = inject(PortalService);
  private readonly pendingActions = inject(PendingActions);

  protected readonly login = inject(LoginFacadeService);
  protected readonly authActions = AuthenticationActions;
  protected readonly pageActions = LoginPageActions;

  protected readonly shadeOf = determineShade;
  protected readonly page = toSignal(this.login.getLoginPageState());
  protected readonly willRetry = computed(() => RETRIED_REQUESTS.some((request) => this.pendingActions.has(request)));
  protected readonly isSending = computed(
    () => this.willRetry() || REQUESTS_WITHOUT_RETRY.some((request) => this.pendingActions.has(request)),
  );
  protected readonly draft = toSignal(this.login.getLoginDraft());
  protected readonly isErrorOpen = inject(ErrorDialogsService).isErrorOpen;
  protected readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly person = toSignal(this.authentication.getAuthenticatedPerson());
  protected readonly language = toSignal(this.i18n.language$, { initialValue: this.i18n.defaultLocale });
  protected readonly isPortalApp = computed(() => !!this.portal.getPortalConfigForApp(this.appName()));
  protected readonly isContainerApp = toSignal(from(inject(ContainerService).isContainerApp('')), {
    initialValue: false,
  });
  protected readonly providers = toSignal(this.authentication.selectAppIdentityProviders(), { requireSync: true });

  private readonly isAuthenticated = toSignal(this.authentication.isAuthenticated(), { requireSync: true });
  private readonly isMfaRequired = toSignal(this.authentication.isMfaRequired(), { requireSync: true });
  private readonly requiredSteps = toSignal(
    combineLatest({
      login: this.authentication.isLoginRequired(),
      passcode: this.authentication.isPasscodeRequired(),
      verification: this.authentication.isEmailVerificationRequired(),
    }),
    { requireSync: true },
  );
  /**
   * Whether a logged-in user still has to enter a second factor. This happens after single sign-on, even if the page
   * has been reloaded.
   */
  private readonly owesSecondFactor = computed(() => this.isAuthenticated() && this.isMfaRequired());
  private readonly cookies = toSignal(inject(BannerFacadeService).getCookieConfig(), { requireSync: true });

  // Whether the focus stays in the form. False while the cookie banner is open, so that the keyboard reaches the
  // banner. Also false on a public event, whose form has no "Cancel", so that the keyboard reaches the menu.
  protected readonly trapsFocus = computed(() => {
    const { cookies_dismissed, showCustomisation } = this.cookies();
    return this.settings()?.privacy !== 'public' && !!cookies_dismissed && !showCustomisation;
  });

  protected readonly offersProviders = computed(() => {
    const page = this.page();
    const asksForCredentials = page?.loginStep === LoginStep.CheckEmail || page?.loginStep === LoginStep.Login;
    return asksForCredentials && !this.isSending() && this.providers().length > 0;
  });

  constructor() {
    this.enterPage();
    if (this.owesSecondFactor()) this.login.dispatch(AuthenticationActions.resumeLogin());
    this.restartOnRepeatedNavigation();
    this.dispatchOnReturn();
    this.login.dispatch(AuthenticationActions.getAppIdentityProviders());
    this.destroyRef.onDestroy(() => this.login.dispatch(LoginPageActions.leavePage()));
  }

  protected enterPage(): void {
    this.login.dispatch(LoginPageActions.enterPage({ loginStep: entryStep(this.requiredSteps()) }));
  }

  /**
   * Restarts the form if the user taps "Login" in the menu while the login page is open. On a public event, whose form
   * has no "Cancel", this is the only way out of a step or a failure.
   */
  private restartOnRepeatedNavigation(): void {
    const router = inject(Router);
    const initialNavigationId = router.currentNavigation()?.id;
    router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd || event instanceof NavigationSkipped),
        filter(({ id }) => id !== initialNavigationId),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        if (this.owesSecondFactor()) this.login.dispatch(AuthenticationActions.giveUpLogin());
        this.enterPage();
      });
  }

  /** Dispatches an action when the user returns from another tab, app or window. */
  private dispatchOnReturn(): void {
    merge(becomesVisible$, fromEvent(inject(WindowToken), 'focus').pipe(filter(() => !document.hidden)))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.login.dispatch(LoginPageActions.comeToFront()));
  }

  protected selectLanguage(language: string): void {
    this.i18n.setLanguage(this.appName(), language);
  }

  protected offerToResendCode(): void {
    this.dialogs
      .showConfirm({
        title: 'AUTHENTICATION_MFA_RESEND_EMAIL_ALERT_HEADING',
        message: 'AUTHENTICATION_MFA_RESEND_EMAIL_ALERT_MESSAGE',
        cancelText: 'AUTHENTICATION_MFA_RESEND_EMAIL_ALERT_CANCEL_BUTTON',
        confirmText: 'AUTHENTICATION_MFA_RESEND_EMAIL_ALERT_BUTTON',
      })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.login.dispatch(AuthenticationActions.mfaSendEmail()));
  }

  protected explainLostDevice(): void {
    this.dialogs
      .showMessage({
        title: 'AUTHENTICATION_MFA_LOST_ALERT_HEADING',
        message: 'AUTHENTICATION_MFA_LOST_ALERT_MESSAGE',
        confirmText: 'AUTHENTICATION_MFA_LOST_ALERT_BUTTON',
      })
      .subscribe();
  }
}
