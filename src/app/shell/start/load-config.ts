import { ErrorHandler, inject } from '@angular/core';
import { hasStatus } from '@core/api/http/http-status';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { defer, firstValueFrom, retry } from 'rxjs';
import { AppConfigService } from './app-config.service';
import { SplashScreenService } from './splash-screen.service';

/**
 * Loads the deployment's configuration, without which the app can't start. If the request fails, the splash screen
 * shows a message, and the request is retried automatically.
 */
export async function loadConfig(): Promise<void> {
  const config = inject(AppConfigService);
  const errorHandler = inject(ErrorHandler);
  const readRetry = inject(ReadRetryService);
  const splashScreen = inject(SplashScreenService);

  const waitForRetry = (error: unknown, failures: number) => {
    if (failures === 1) errorHandler.handleError(error);
    splashScreen.showMessage(hasStatus(error, 0) ? 'TOOLBAR_RIGHT_OFFLINE_HINT' : 'ERROR_APP_FAILED_TO_LOAD_A');
    return readRetry.nextAttempt(undefined, failures);
  };
  await firstValueFrom(defer(() => config.loadAppConfig()).pipe(retry({ delay: waitForRetry })));
  splashScreen.hideMessage();
}
