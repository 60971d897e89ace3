import { ErrorHandler, inject, Injectable, Injector, provideBrowserGlobalErrorListeners } from '@angular/core';
import { environment } from '@environments/environment';

/**
 * Logs every uncaught error and reports it. The reporting client loads while the app starts, and then also reports the
 * errors that occurred before.
 */
@Injectable()
class ReportingErrorHandler implements ErrorHandler {
  private readonly reporter = loadReporter(inject(Injector));

  handleError(error: unknown): void {
    console.error(error);
    void this.reporter.then((reporter) => reporter?.handleError(error));
  }
}

async function loadReporter(injector: Injector) {
  // Copies the build's own settings for the reports, because the deployment's configuration overrides `environment`
  // later.
  const settings = { dsn: environment.errorReportingDsn, environment: environment.name, release: environment.VERSION };
  if (!settings.dsn) return undefined;
  try {
    const { startReporting } = await import('./sentry-client');
    return startReporting(settings, injector);
  } catch (error) {
    console.warn('Errors cannot be reported.', error);
    return undefined;
  }
}

export function provideErrorReporting() {
  return [{ provide: ErrorHandler, useClass: ReportingErrorHandler }, provideBrowserGlobalErrorListeners()];
}
