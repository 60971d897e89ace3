import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { BYPASS_WORKER } from '@core/api/http/bypass-worker';
import { environment } from '@environments/environment';
import { catchError, firstValueFrom, map, of, timeout, type Observable } from 'rxjs';
import { mergeInto } from './merge-into';

const CONFIG_PATH = '/assets/data/appConfig.json';
const TIMEOUT_MS = 10_000;

/** Loads the deployment's configuration file and merges it over the built-in environment. */
@Service()
export class AppConfigService {
  private readonly http = inject(HttpClient);
  private readonly builtInConfig = structuredClone(environment);
  private config: object = {};

  async loadAppConfig(): Promise<void> {
    this.apply(await firstValueFrom(this.findConfig(location.pathname.split('/')[1] ?? '')));
  }

  /**
   * Reloads the configuration for an event that failed to open, because the file may have been corrected. If the
   * request fails, the previous configuration stays.
   */
  reloadAppConfig(appName: string): Observable<void> {
    return this.findConfig(appName).pipe(
      timeout(TIMEOUT_MS),
      map((config) => this.apply(config)),
      catchError((error: unknown) => {
        console.warn(error);
        return of(undefined);
      }),
    );
  }

  getConfig(): object {
    return this.config;
  }

  private apply(config: object): void {
    this.config = config;
    // Restores the built-in values of the settings that the previous configuration has overridden.
    Object.assign(environment, structuredClone(this.builtInConfig));
    mergeInto(environment, config);
  }

  /** Fetches the event's own file, or else the common one. */
  private findConfig(appName: string): Observable<object> {
    return this.getAppConfig(`${location.origin}/${appName}${CONFIG_PATH}`).pipe(
      catchError(() => this.getAppConfig(CONFIG_PATH)),
    );
  }

  getAppConfig(url: string) {
    return this.http.get<object>(url, { headers: BYPASS_WORKER, params: { cacheBuster: Date.now() } });
  }
}
