import { bootstrapApplication } from '@angular/platform-browser';
import { environment } from '@environments/environment';
import { AppComponent } from './app.component';
import { appConfig } from './app.config';

export function bootstrap(): void {
  Object.assign(globalThis, { CONFIG: environment, VERSION: environment.VERSION });

  // Loads organisers' images and iframes with `http:` URLs over HTTPS. On the web, the server's policy does this.
  // Excludes a native shell with live reload, which loads the app itself over HTTP.
  if ('Capacitor' in window && location.protocol !== 'http:') {
    const content = 'upgrade-insecure-requests';
    document.head.append(
      Object.assign(document.createElement('meta'), { httpEquiv: 'Content-Security-Policy', content }),
    );
  }

  if ('Capacitor' in window)
    void import('@core/device/native/apply-system-text-size').then((m) => m.applySystemTextSize());

  // Loads the fonts while the app starts. If they loaded only once text is visible, they would delay the page's data.
  void Promise.allSettled(['Inter', '"Material Icons"'].map((family) => document.fonts.load(`1em ${family}`)));

  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
}
