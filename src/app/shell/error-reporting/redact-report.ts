import type { ErrorEvent } from '@sentry/angular';

/**
 * A token in a path, and a token or a search in a query. They are matched inside JSON text, so they also end at a quote
 * or an escape.
 */
const SECRET = /(\/verify(?:-email)?\/)[^/?&#"\\\s]+|([?&](?:uid|search|\w*token)=)[^&#"\\\s]+/gi;

/** Addresses carry secrets, and a report quotes them all over: the page, its referrer, past requests, messages. */
export function redactReport(report: ErrorEvent): ErrorEvent {
  const { breadcrumbs, exception, extra, message, request, transaction } = report;
  const quoting = JSON.stringify({ breadcrumbs, exception, extra, message, request, transaction });
  return { ...report, ...(JSON.parse(quoting.replace(SECRET, '$1$2[removed]')) as Partial<ErrorEvent>) };
}
