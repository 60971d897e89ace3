import type { Injector } from '@angular/core';
import { withoutSecrets } from '@core/analytics/without-secrets';
import {
  browserTracingIntegration,
  createErrorHandler,
  init,
  TraceService,
  type Breadcrumb,
  type ErrorEvent,
  type SentryErrorHandler,
} from '@sentry/angular';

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
    beforeBreadcrumb: cleanBreadcrumb,
    beforeSend: cleanReport,
  });
  // It follows the router from the moment it is created.
  injector.get(TraceService);
  return createErrorHandler({ showDialog: false, logErrors: false });
}

// Reset, verification and single-sign-on links carry their token in the page's address.
function cleanReport(report: ErrorEvent): ErrorEvent {
  if (report.request?.url)
    report.request.url = location.origin + withoutSecrets(report.request.url.slice(location.origin.length));
  return report;
}

function cleanBreadcrumb(breadcrumb: Breadcrumb): Breadcrumb {
  if (breadcrumb.category !== 'navigation') return breadcrumb;
  const { from = '', to = '' } = breadcrumb.data as Partial<Record<'from' | 'to', string>>;
  return { ...breadcrumb, data: { from: withoutSecrets(from), to: withoutSecrets(to) } };
}
