import type { Injector } from '@angular/core';
import {
  browserTracingIntegration,
  createErrorHandler,
  init,
  TraceService,
  type SentryErrorHandler,
} from '@sentry/angular';
import { redactReport } from './redact-report';

export interface ReportingSettings {
  dsn: string;
  environment: string;
  release: string;
}

export function startReporting(settings: ReportingSettings, injector: Injector): SentryErrorHandler {
  init({
    ...settings,
    // A session would report each visit.
    integrations: (usual) => [...usual.filter(({ name }) => name !== 'BrowserSession'), browserTracingIntegration()],
    // Queries hold the names that people search for.
    dataCollection: { userInfo: false, urlQueryParams: false },
    ignoreErrors: ['Non-Error exception captured'],
    beforeSend: redactReport,
  });
  // It follows the router from the moment it is created.
  injector.get(TraceService);
  return createErrorHandler({ showDialog: false, logErrors: false });
}
