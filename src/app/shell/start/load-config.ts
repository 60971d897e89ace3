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
import { FailedReads } from '@core/loading/failed-reads.service';
import { defer, finalize, firstValueFrom, ignoreElements, merge, retry, startWith, switchMap, tap, timer } from 'rxjs';
import { StartFailureComponent } from './start-failure/start-failure.component';

const OFFLINE = 'TOOLBAR_RIGHT_OFFLINE_HINT';
/** Even a try that fails at once should be seen to have been made. */
const SHORTEST_TRY_MS = 500;
/** After that, the splash says that there is no answer. */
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
  const failedReads = inject(FailedReads);
  const createFailure = injectFailureOnSplash(() => {
    shown?.setInput('busy', true);
    setTimeout(() => failedReads.tryAgain(), SHORTEST_TRY_MS);
  });
  let shown: ComponentRef<StartFailureComponent> | undefined;

  const showFailure = (heading: string) => {
    shown ??= createFailure();
    shown.setInput('heading', heading);
    shown.setInput('busy', false);
  };
  const untilAnotherTry = (error: unknown, failures: number) => {
    if (!shown) errorHandler.handleError(error);
    showFailure(hasStatus(error, 0) ? OFFLINE : 'ERROR_APP_FAILED_TO_LOAD_A');
    return failedReads.nextTry(undefined, failures, RETRY_MS);
  };
  // The answer still counts once it comes.
  const silence$ = failedReads.tryAgain$.pipe(
    startWith(undefined),
    switchMap(() => timer(LONGEST_SILENCE_MS)),
    tap(() => showFailure(OFFLINE)),
    ignoreElements(),
  );
  const loaded$ = defer(() => config.loadAppConfig()).pipe(retry({ delay: untilAnotherTry }));
  return firstValueFrom(merge(silence$, loaded$).pipe(finalize(() => shown?.destroy())));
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
