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
    // Omits `BrowserSession`, which would report every visit.
    integrations: (defaults) => [
      ...defaults.filter(({ name }) => name !== 'BrowserSession'),
      browserTracingIntegration(),
    ],
    // Excludes query parameters, because they contain the names that people search for.
    dataCollection: { userInfo: false, urlQueryParams: false },
    ignoreErrors: ['Non-Error exception captured'],
    beforeSend: redactReport,
  });
  // Creates `TraceService`, which then observes the router.
  injector.get(TraceService);
  return createErrorHandler({ showDialog: false, logErrors: false });
}
