import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DeviceService } from '@core/device/native/device.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { Store } from '@ngrx/store';
import { BehaviorSubject, fromEvent } from 'rxjs';

interface InstallPromptEvent extends Event {
  prompt(): Promise<unknown>;
}

/**
 * Offers to install the app. Browsers fire `beforeinstallprompt` only once, soon after startup, so this service must
 * exist by then. `RightSidebarEffects` creates it in time.
 */
@Service()
export class PwaInstallService {
  private readonly device = inject(DeviceService);
  private readonly store = inject(Store);
  private readonly isInstalled = document.referrer.startsWith('android-app://') || this.device.isStandalone();
  private readonly canInstall = new BehaviorSubject(!this.isInstalled && this.device.isIosSafari());
  private deferredPrompt: InstallPromptEvent | undefined;

  readonly canInstall$ = this.canInstall.asObservable();

  constructor() {
    fromEvent<InstallPromptEvent>(window, 'beforeinstallprompt')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        event.preventDefault();
        if (!this.isInstalled) this.setPrompt(event);
      });
    fromEvent(window, 'appinstalled')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.setPrompt(undefined));
  }

  promptDownload(): void {
    if (this.device.isIosSafari()) {
      this.store.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.pwaInstall] }));
    } else {
      this.deferredPrompt
        ?.prompt()
        .catch((error: unknown) => console.warn('The install prompt could not be shown.', error));
    }
  }

  private setPrompt(prompt: InstallPromptEvent | undefined): void {
    this.deferredPrompt = prompt;
    this.canInstall.next(prompt !== undefined);
  }
}
