import { DestroyRef, DOCUMENT, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { determineShade } from '@core/branding/palette';
import { NativeBridgeService } from '@core/native/native-bridge.service';
import { debounceTime, filter } from 'rxjs';

/** Keeps a phone's status bar readable against the event's toolbar. */
@Service()
export class StatusBarService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private started = false;

  initialise(): void {
    if (this.started || !this.bridge.isNative || !this.bridge.isPluginAvailable('StatusBar')) return;
    this.started = true;

    void this.bridge.statusBar.then(({ StatusBar }) => StatusBar.setOverlaysWebView({ overlay: false }));
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        debounceTime(400),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.checkStatusbarStyle());
  }

  private async checkStatusbarStyle(): Promise<void> {
    const button = this.document.querySelector('pv-toolbar :is(button, ion-button)');
    if (!button) return;
    // The plugin names a style after the background that it suits, so light buttons call for the dark one.
    const hasLightButtons = determineShade(getComputedStyle(button).color) === 'light';
    const { StatusBar, Style } = await this.bridge.statusBar;
    await StatusBar.setStyle({ style: hasLightButtons ? Style.Dark : Style.Light });
  }
}
