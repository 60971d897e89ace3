import {
  ApplicationRef,
  createComponent,
  effect,
  EnvironmentInjector,
  inject,
  Service,
  type ComponentRef,
} from '@angular/core';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { ErrorDialogsService } from '@core/overlays/dialogs/error-dialogs.service';
import { filter } from 'rxjs';
import { StartFailureComponent } from './start-failure/start-failure.component';

/** Delays each retry, so that the user sees the spinner even if the retry fails immediately. */
const RETRY_DELAY_MS = 500;

/**
 * The splash screen, which is visible until the first page opens. If startup takes long or fails, the splash screen
 * shows a message and a retry button.
 */
@Service()
export class SplashScreenService {
  private readonly app = inject(ApplicationRef);
  private readonly bridge = inject(NativeBridgeService);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly readRetry = inject(ReadRetryService);
  private readonly webSplash = document.getElementById('pv-splashscreen');
  private messageRef?: ComponentRef<StartFailureComponent>;

  /**
   * Shows a message if loading takes long. If a message is already visible, it is replaced only while a retry is
   * pending.
   */
  private readonly slowStartSubscription = this.readRetry.takesLong$
    .pipe(filter((takesLong) => takesLong && this.messageRef?.instance.busy() !== false))
    .subscribe(() => this.showMessage('AUTHENTICATION_LOADING_HEADER'));

  constructor() {
    // In a native app, hides the splash screen of `index.html`, because native apps have their own.
    if (!this.bridge.isNative) return;
    this.webSplash?.classList.add('pv-hide');
    // The native splash screen would also cover an error dialog, which the user must close before startup continues.
    const { isErrorOpen } = inject(ErrorDialogsService);
    effect(() => {
      if (isErrorOpen()) this.hideNativeSplash();
    });
  }

  /** Covers the page until the browser reloads the app, which then starts with the same splash screen. */
  show(): void {
    if (!this.bridge.isNative) this.webSplash?.classList.remove('pv-hide');
  }

  hide(): void {
    this.slowStartSubscription.unsubscribe();
    this.hideMessage();
    this.webSplash?.classList.add('pv-hide');
    this.hideNativeSplash();
  }

  /** Shows on the splash screen why no page has opened yet. */
  showMessage(heading: string): void {
    this.messageRef ??= this.createMessage();
    this.messageRef.setInput('heading', heading);
    this.messageRef.setInput('busy', false);
    this.webSplash?.classList.remove('pv-hide');
    this.hideNativeSplash();
  }

  /** Call this when startup continues after a failure. */
  hideMessage(): void {
    this.messageRef?.destroy();
    this.messageRef = undefined;
  }

  private hideNativeSplash(): void {
    if (this.bridge.isNative) void this.bridge.splashScreen.then(({ SplashScreen }) => SplashScreen.hide());
  }

  private createMessage(): ComponentRef<StartFailureComponent> {
    const hostElement = Object.assign(document.createElement('pv-start-failure'), { role: 'alert' });
    this.webSplash?.prepend(hostElement);
    const messageRef = createComponent(StartFailureComponent, {
      environmentInjector: this.environmentInjector,
      hostElement,
    });
    messageRef.setInput('buttonLabel', 'SHARED_TRY_AGAIN');
    messageRef.instance.buttonClicked.subscribe(() => {
      messageRef.setInput('busy', true);
      setTimeout(() => this.readRetry.tryAgain(), RETRY_DELAY_MS);
    });
    this.app.attachView(messageRef.hostView);
    return messageRef;
  }
}
