import { HttpErrorResponse } from '@angular/common/http';
import {
  ApplicationRef,
  createComponent,
  DOCUMENT,
  EnvironmentInjector,
  ErrorHandler,
  inject,
  type ComponentRef,
} from '@angular/core';
import { AppConfigService } from '@core/environment/app-config.service';
import { hasStatus } from '@core/http/http-status';
import { growingPause } from '@core/streams/growing-pause';
import {
  defer,
  delay,
  finalize,
  firstValueFrom,
  fromEvent,
  merge,
  retry,
  startWith,
  Subject,
  switchMap,
  tap,
  throwError,
  timer,
} from 'rxjs';
import { StartFailureComponent } from './start-failure/start-failure.component';

const OFFLINE = 'TOOLBAR_RIGHT_OFFLINE_HINT';
/** Even a try that fails at once should be seen to have been made. */
const SHORTEST_TRY_MS = 500;
/** On a dead network that a phone stays joined to, a request may wait for minutes. */
const LONGEST_SILENCE_MS = 10_000;
/** The first pause between tries. On a dead network, a phone is not told when the connection is back. */
const RETRY_MS = 10_000;

/**
 * Nothing can start without the deployment's configuration. Where it cannot be had, the splash says so, and the start
 * goes on by itself once the connection is back.
 */
export function loadConfig(): Promise<void> {
  const config = inject(AppConfigService);
  const errorHandler = inject(ErrorHandler);
  const wishes = new Subject<void>();
  const createFailure = injectFailureOnSplash(() => wishes.next());
  let shown: ComponentRef<StartFailureComponent> | undefined;

  const showFailure = (heading: string) => {
    shown ??= createFailure();
    shown.setInput('heading', heading);
    shown.setInput('busy', false);
  };
  const untilAnotherTry = (error: unknown, failures: number) => {
    if (!shown) errorHandler.handleError(error);
    showFailure(hasStatus(error, 0) ? OFFLINE : 'ERROR_APP_FAILED_TO_LOAD_A');
    return timer(growingPause(failures, RETRY_MS));
  };
  const silence$ = timer(LONGEST_SILENCE_MS).pipe(
    tap(() => showFailure(OFFLINE)),
    delay(LONGEST_SILENCE_MS),
    switchMap(() => throwError(() => new HttpErrorResponse({ statusText: 'No answer' }))),
  );
  const loaded$ = defer(() => merge(config.loadAppConfig(), silence$)).pipe(retry({ delay: untilAnotherTry }));
  const wish$ = wishes.pipe(
    tap(() => shown?.setInput('busy', true)),
    delay(SHORTEST_TRY_MS),
  );

  return firstValueFrom(
    merge(wish$, fromEvent(window, 'online')).pipe(
      startWith(undefined),
      // A try that still waits for its answer must not hold up the next.
      switchMap(() => loaded$),
      finalize(() => shown?.destroy()),
    ),
  );
}

function injectFailureOnSplash(goOn: () => void): () => ComponentRef<StartFailureComponent> {
  const app = inject(ApplicationRef);
  const document = inject(DOCUMENT);
  const environmentInjector = inject(EnvironmentInjector);
  return () => {
    const hostElement = Object.assign(document.createElement('pv-start-failure'), { role: 'alert' });
    document.getElementById('pv-splashscreen')?.prepend(hostElement);
    const failure = createComponent(StartFailureComponent, { environmentInjector, hostElement });
    failure.setInput('wayOn', 'SHARED_TRY_AGAIN');
    failure.instance.goOn.subscribe(goOn);
    app.attachView(failure.hostView);
    return failure;
  };
}
