import type { ErrorHandler, Injector } from '@angular/core';
import { browserTracingIntegration, createErrorHandler, init, TraceService } from '@sentry/angular';

export interface ReportingSettings {
  dsn: string;
  environment: string;
  release: string;
}

export function startReporting(settings: ReportingSettings, injector: Injector): ErrorHandler {
  init({ ...settings, integrations: [browserTracingIntegration()], ignoreErrors: ['Non-Error exception captured'] });
  // It follows the router from the moment it is created.
  injector.get(TraceService);
  return createErrorHandler({ showDialog: false, logErrors: false });
}
