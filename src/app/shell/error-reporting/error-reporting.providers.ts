import { ErrorHandler, inject, Injectable, Injector, provideBrowserGlobalErrorListeners } from '@angular/core';
import { environment } from '@environments/environment';

/**
 * Writes every uncaught error to the console and reports it. The reporting client loads beside the start, without
 * holding it up; errors that come first wait for it.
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
  // Read now, before the deployed configuration arrives: reports name the build.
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
