import type { ErrorEvent } from '@sentry/angular';

/** A token in a path or a query. It is matched inside JSON text, so it also ends at a quote or an escape. */
const SECRET = /(\/verify(?:-email)?\/|[?&](?:uid|\w*token)=)[^/?&#"\\\s]+/gi;

/** Addresses carry tokens, and a report quotes them all over: the page, its referrer, past requests, messages. */
export function cleanReport(report: ErrorEvent): ErrorEvent {
  const { breadcrumbs, exception, extra, message, request, transaction } = report;
  const quoting = JSON.stringify({ breadcrumbs, exception, extra, message, request, transaction });
  return { ...report, ...(JSON.parse(quoting.replace(SECRET, '$1[removed]')) as Partial<ErrorEvent>) };
}
