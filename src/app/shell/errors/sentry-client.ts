import type { Injector } from '@angular/core';
import {
  browserTracingIntegration,
  createErrorHandler,
  init,
  TraceService,
  type SentryErrorHandler,
} from '@sentry/angular';
import { cleanReport } from './clean-report';

export interface ReportingSettings {
  dsn: string;
  environment: string;
  release: string;
}

export function startReporting(settings: ReportingSettings, injector: Injector): SentryErrorHandler {
  init({
    ...settings,
    integrations: [browserTracingIntegration()],
    ignoreErrors: ['Non-Error exception captured'],
    beforeSend: cleanReport,
  });
  // It follows the router from the moment it is created.
  injector.get(TraceService);
  return createErrorHandler({ showDialog: false, logErrors: false });
}
