import { HttpClient } from '@angular/common/http';
import { DOCUMENT, inject, Service } from '@angular/core';
import { environment } from '@environments/environment';
import {
  catchError,
  filter,
  firstValueFrom,
  from,
  map,
  merge,
  of,
  shareReplay,
  switchMap,
  take,
  timeout,
  timer,
  type Observable,
} from 'rxjs';
import { PAST_WORKER } from '../http/past-worker';
import { FailedReads } from '../loading/failed-reads.service';
import { mergeInto } from './merge-into';

const CONFIG_PATH = '/assets/data/appConfig.json';
const LONGEST_WAIT_MS = 10_000;
const EARLY_PATIENCE_MS = 20_000;

/** In a built app, the host page makes the first request while the main script is still on its way. */
interface EarlyRequests {
  /** `undefined` after any failure. The app then sends the request itself, and falls back on the common file. */
  earlyConfig?: Promise<object | undefined>;
}

/** Loads the deployment's configuration file and merges it over the built-in environment. */
@Service()
export class AppConfigService {
  private readonly http = inject(HttpClient);
  private readonly location = inject(DOCUMENT).location;
  private readonly tryAgain$ = inject(FailedReads).tryAgain$;
  private readonly builtIn = structuredClone(environment);
  private config: object = {};

  async loadAppConfig(): Promise<void> {
    const firstSegment = this.location.pathname.split('/')[1] ?? '';
    const early = globalThis as EarlyRequests;
    const early$ = from(early.earlyConfig ?? Promise.resolve(undefined)).pipe(shareReplay(1));
    early.earlyConfig = undefined;
    // If the host page's request is lost or late, another goes out beside it.
    const isMissing$ = merge(early$.pipe(filter((config) => !config)), timer(EARLY_PATIENCE_MS), this.tryAgain$).pipe(
      take(1),
    );
    const own$ = isMissing$.pipe(switchMap(() => this.findConfig(firstSegment)));
    this.apply(await firstValueFrom(merge(early$.pipe(filter(Boolean)), own$)));
  }

  /** For an event that does not open, as its configuration may be right by now. If it is lost, the last one stays. */
  loadAgain(appName: string): Observable<void> {
    return this.findConfig(appName).pipe(
      timeout(LONGEST_WAIT_MS),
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
    // Settings that only the previous configuration had must not stay.
    Object.assign(environment, structuredClone(this.builtIn));
    mergeInto(environment, config);
  }

  /** An event without a file of its own has the common one. */
  private findConfig(appName: string): Observable<object> {
    return this.getAppConfig(`${this.location.origin}/${appName}${CONFIG_PATH}`).pipe(
      catchError(() => this.getAppConfig(CONFIG_PATH)),
    );
  }

  getAppConfig(url: string) {
    return this.http.get<object>(url, { headers: PAST_WORKER, params: { cacheBuster: Date.now() } });
  }
}
