import { HttpClient } from '@angular/common/http';
import { DOCUMENT, inject, Service } from '@angular/core';
import { environment } from '@environments/environment';
import { catchError, firstValueFrom } from 'rxjs';
import { mergeInto } from './merge-into';

const CONFIG_PATH = '/assets/data/appConfig.json';

/** In a built app, the host page makes the first request while the main script is still on its way. */
interface EarlyRequests {
  /** Empty after any failure, which leaves the repeats and the fallback to the app. */
  earlyConfig?: Promise<object | undefined>;
}

/** Loads the deployment's configuration file and merges it over the built-in environment. */
@Service()
export class AppConfigService {
  private readonly http = inject(HttpClient);
  private readonly location = inject(DOCUMENT).location;
  private config: object = {};

  async loadAppConfig(): Promise<void> {
    const firstSegment = this.location.pathname.split('/')[1] ?? '';
    const config$ = this.getAppConfig(`${this.location.origin}/${firstSegment}${CONFIG_PATH}`).pipe(
      catchError(() => this.getAppConfig(CONFIG_PATH)),
    );
    const early = globalThis as EarlyRequests;
    const { earlyConfig } = early;
    // Only the first try waits for it: it may never answer.
    early.earlyConfig = undefined;
    this.config = (earlyConfig && (await earlyConfig)) ?? (await firstValueFrom(config$));
    mergeInto(environment, this.config);
  }

  getConfig(): object {
    return this.config;
  }

  getAppConfig(url: string) {
    return this.http.get<object>(url, { headers: { 'ngsw-bypass': 'true' }, params: { cacheBuster: Date.now() } });
  }
}
