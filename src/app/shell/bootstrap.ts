import { bootstrapApplication } from '@angular/platform-browser';
import { environment } from '@environments/environment';
import { AppComponent } from './app.component';
import { appConfig } from './app.config';

export function bootstrap(): void {
  Object.assign(globalThis, { CONFIG: environment, VERSION: environment.VERSION });

  // In a native app, makes the browser load `http:` images and iframes in organisers' HTML over HTTPS. On the web, the
  // server's own policy header does this. Excludes native apps with live reload, which load their scripts over HTTP.
  if ('Capacitor' in window && location.protocol !== 'http:') {
    const content = 'upgrade-insecure-requests';
    document.head.append(
      Object.assign(document.createElement('meta'), { httpEquiv: 'Content-Security-Policy', content }),
    );
  }

  if ('Capacitor' in window)
    void import('@core/device/native/apply-system-text-size').then((m) => m.applySystemTextSize());

  // Requests the fonts while the app starts. By default, the browser would request them when text appears, and they
  // would delay the page's data.
  void Promise.allSettled(['Inter', '"Material Icons"'].map((family) => document.fonts.load(`1em ${family}`)));

  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
}
