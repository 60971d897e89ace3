import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { determineShade, toHexText } from '@core/app/branding/palette';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { debounceTime, filter } from 'rxjs';

/** Gives the phone's status bar the colours of the event's toolbar, or else of the page. */
@Service()
export class StatusBarService {
  private readonly bridge = inject(NativeBridgeService);
  private readonly navigationEnd$ = inject(Router).events.pipe(
    filter((event) => event instanceof NavigationEnd),
    debounceTime(400),
    takeUntilDestroyed(),
  );
  private started = false;

  initialise(): void {
    if (this.started || !this.bridge.isNative || !this.bridge.isPluginAvailable('StatusBar')) return;
    this.started = true;

    const prepared = this.prepare();
    this.navigationEnd$.subscribe(() => void prepared.then(() => this.checkStatusbarStyle()));
  }

  /** Makes the bar white with dark text. The plugin's default is black, and many phones show black text on it. */
  private async prepare(): Promise<void> {
    const { StatusBar, Style } = await this.bridge.statusBar;
    await StatusBar.setOverlaysWebView({ overlay: false });
    await StatusBar.setBackgroundColor({ color: '#FFFFFF' });
    await StatusBar.setStyle({ style: Style.Light });
  }

  private async checkStatusbarStyle(): Promise<void> {
    // Some pages have no toolbar, such as the login page. The status bar then has the colours of `body`, or those of
    // the page that asks for an event code, which has its own background.
    const toolbar = document.querySelector('pv-toolbar');
    const surface = toolbar ?? document.querySelector('pv-container-page main') ?? document.body;
    const text = toolbar?.querySelector('button, ion-button') ?? surface;
    const color = toHexText(getComputedStyle(surface).backgroundColor);
    // The plugin names a style after the background for which it is meant, so light text needs the dark style.
    const hasLightText = determineShade(getComputedStyle(text).color) === 'light';
    const { StatusBar, Style } = await this.bridge.statusBar;
    await StatusBar.setBackgroundColor({ color });
    await StatusBar.setStyle({ style: hasLightText ? Style.Dark : Style.Light });
  }
}
