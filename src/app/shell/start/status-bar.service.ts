import { DOCUMENT, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { determineShade, toHexText } from '@core/branding/palette';
import { NativeBridgeService } from '@core/native/native-bridge.service';
import { debounceTime, filter } from 'rxjs';

/** Keeps a phone's status bar readable against the event's toolbar. */
@Service()
export class StatusBarService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly document = inject(DOCUMENT);
  private readonly arrivals$ = inject(Router).events.pipe(
    filter((event) => event instanceof NavigationEnd),
    debounceTime(400),
    takeUntilDestroyed(),
  );
  private started = false;

  initialise(): void {
    if (this.started || !this.bridge.isNative || !this.bridge.isPluginAvailable('StatusBar')) return;
    this.started = true;

    void this.prepare();
    this.arrivals$.subscribe(() => void this.checkStatusbarStyle());
  }

  /** The plugin begins with a black bar, on which many phones write in black. The login page has no toolbar to change that. */
  private async prepare(): Promise<void> {
    const { StatusBar, Style } = await this.bridge.statusBar;
    await StatusBar.setOverlaysWebView({ overlay: false });
    await StatusBar.setBackgroundColor({ color: '#FFFFFF' });
    await StatusBar.setStyle({ style: Style.Light });
  }

  private async checkStatusbarStyle(): Promise<void> {
    const toolbar = this.document.querySelector('pv-toolbar');
    const button = toolbar?.querySelector('button, ion-button');
    if (!toolbar || !button) return;
    // The plugin names a style after the background that it suits, so light buttons call for the dark one.
    const hasLightButtons = determineShade(getComputedStyle(button).color) === 'light';
    const color = toHexText(getComputedStyle(toolbar).backgroundColor);
    const { StatusBar, Style } = await this.bridge.statusBar;
    await StatusBar.setBackgroundColor({ color });
    await StatusBar.setStyle({ style: hasLightButtons ? Style.Dark : Style.Light });
  }
}
