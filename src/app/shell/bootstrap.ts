import { bootstrapApplication } from '@angular/platform-browser';
import { environment } from '@environments/environment';
import { AppComponent } from './app.component';
import { appConfig } from './app.config';

export function bootstrap(): void {
  Object.assign(globalThis, { CONFIG: environment, VERSION: environment.VERSION });

  // On the web, the server's own policy has organisers' pictures and frames at http: addresses asked for over HTTPS. A
  // native shell with live reload loads the app itself over HTTP.
  if ('Capacitor' in window && location.protocol !== 'http:') {
    const content = 'upgrade-insecure-requests';
    document.head.append(
      Object.assign(document.createElement('meta'), { httpEquiv: 'Content-Security-Policy', content }),
    );
  }

  // Only a native shell fetches this code.
  if ('Capacitor' in window)
    void import('@core/device/native/apply-system-text-size').then((m) => m.applySystemTextSize());

  // These travel while the app starts. Left until the first text is drawn, they would hold up the page's data.
  void Promise.allSettled(['Inter', '"Material Icons"'].map((family) => document.fonts.load(`1em ${family}`)));

  bootstrapApplication(AppComponent, appConfig).catch((error: unknown) => console.error(error));
}
