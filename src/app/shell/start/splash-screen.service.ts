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

/** Even a try that fails at once should be seen to have been made. */
const SHORTEST_TRY_MS = 500;

/** Covers the page until there is one. If that takes long or fails, the splash says so, and offers to try again. */
@Service()
export class SplashScreenService {
  private readonly app = inject(ApplicationRef);
  private readonly bridge = inject(NativeBridgeService);
  private readonly environmentInjector = inject(EnvironmentInjector);
  private readonly readRetry = inject(ReadRetryService);
  private readonly webSplash = document.getElementById('pv-splashscreen');
  private failure?: ComponentRef<StartFailureComponent>;

  /** While a failure is on show, nothing is awaited but its next try. */
  private readonly delays = this.readRetry.takesLong$
    .pipe(filter((takesLong) => takesLong && this.failure?.instance.busy() !== false))
    .subscribe(() => this.showMessage('AUTHENTICATION_LOADING_HEADER'));

  constructor() {
    // The native splash covers the start there.
    if (!this.bridge.isNative) return;
    this.webSplash?.classList.add('pv-hide');
    // The splash would also cover an error's dialog, and the start waits until that is closed.
    const { isErrorOpen } = inject(ErrorDialogsService);
    effect(() => {
      if (isErrorOpen()) this.hideNativeSplash();
    });
  }

  /** Covers the page until the document is replaced. The next one starts with the same splash. */
  show(): void {
    if (!this.bridge.isNative) this.webSplash?.classList.remove('pv-hide');
  }

  hide(): void {
    this.delays.unsubscribe();
    this.hideMessage();
    this.webSplash?.classList.add('pv-hide');
    this.hideNativeSplash();
  }

  /** Says on the splash why there is no page yet. */
  showMessage(heading: string): void {
    this.failure ??= this.createFailure();
    this.failure.setInput('heading', heading);
    this.failure.setInput('busy', false);
    this.webSplash?.classList.remove('pv-hide');
    this.hideNativeSplash();
  }

  /** What was told is over, and the start goes on. */
  hideMessage(): void {
    this.failure?.destroy();
    this.failure = undefined;
  }

  private hideNativeSplash(): void {
    if (this.bridge.isNative) void this.bridge.splashScreen.then(({ SplashScreen }) => SplashScreen.hide());
  }

  private createFailure(): ComponentRef<StartFailureComponent> {
    const hostElement = Object.assign(document.createElement('pv-start-failure'), { role: 'alert' });
    this.webSplash?.prepend(hostElement);
    const failure = createComponent(StartFailureComponent, {
      environmentInjector: this.environmentInjector,
      hostElement,
    });
    failure.setInput('buttonLabel', 'SHARED_TRY_AGAIN');
    failure.instance.buttonClicked.subscribe(() => {
      failure.setInput('busy', true);
      setTimeout(() => this.readRetry.tryAgain(), SHORTEST_TRY_MS);
    });
    this.app.attachView(failure.hostView);
    return failure;
  }
}
