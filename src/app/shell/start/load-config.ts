import {
  ApplicationRef,
  createComponent,
  DOCUMENT,
  EnvironmentInjector,
  ErrorHandler,
  inject,
  type ComponentRef,
} from '@angular/core';
import { outputToObservable } from '@angular/core/rxjs-interop';
import { AppConfigService } from '@core/environment/app-config.service';
import { hasStatus } from '@core/http/http-status';
import { defer, delay, finalize, firstValueFrom, fromEvent, merge, retry, take, tap, timer } from 'rxjs';
import { StartFailureComponent } from './start-failure/start-failure.component';

/** Even a try that fails at once should be seen to have been made. */
const SHORTEST_TRY_MS = 500;
/** A phone that stays joined to a dead network hears of no change. */
const RETRY_MS = 10_000;

/**
 * Nothing can start without the deployment's configuration. Where it cannot be had, the splash says so, and the start
 * goes on by itself once the connection is back.
 */
export function loadConfig(): Promise<void> {
  const config = inject(AppConfigService);
  const errorHandler = inject(ErrorHandler);
  const showFailure = injectFailureOnSplash();
  let shown: ComponentRef<StartFailureComponent> | undefined;

  const untilAnotherTry = (error: unknown) => {
    if (!shown) errorHandler.handleError(error);
    const failure = (shown ??= showFailure());
    failure.setInput('heading', hasStatus(error, 0) ? 'TOOLBAR_RIGHT_OFFLINE_HINT' : 'ERROR_APP_FAILED_TO_LOAD_A');
    failure.setInput('busy', false);
    const wish$ = outputToObservable(failure.instance.goOn).pipe(
      tap(() => failure.setInput('busy', true)),
      delay(SHORTEST_TRY_MS),
    );
    return merge(wish$, fromEvent(window, 'online'), timer(RETRY_MS)).pipe(take(1));
  };

  return firstValueFrom(
    defer(() => config.loadAppConfig()).pipe(
      retry({ delay: untilAnotherTry }),
      finalize(() => shown?.destroy()),
    ),
  );
}

function injectFailureOnSplash(): () => ComponentRef<StartFailureComponent> {
  const app = inject(ApplicationRef);
  const document = inject(DOCUMENT);
  const environmentInjector = inject(EnvironmentInjector);
  return () => {
    const hostElement = Object.assign(document.createElement('pv-start-failure'), { role: 'alert' });
    document.getElementById('pv-splashscreen')?.prepend(hostElement);
    const failure = createComponent(StartFailureComponent, { environmentInjector, hostElement });
    failure.setInput('wayOn', 'VIDEO_TRY_AGAIN');
    app.attachView(failure.hostView);
    return failure;
  };
}
