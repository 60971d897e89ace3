import type { ErrorEvent } from '@sentry/angular';

/**
 * Matches tokens in paths, and tokens and search terms in query strings. The input is JSON, so a match also ends at a
 * quote or a backslash.
 */
const SECRET = /(\/verify(?:-email)?\/)[^/?&#"\\\s]+|([?&](?:uid|search|\w*token)=)[^&#"\\\s]+/gi;

/** Removes secrets from all URLs in a report: the page, its referrer, earlier requests and error messages. */
export function redactReport(report: ErrorEvent): ErrorEvent {
  const { breadcrumbs, exception, extra, message, request, transaction } = report;
  const json = JSON.stringify({ breadcrumbs, exception, extra, message, request, transaction });
  return { ...report, ...(JSON.parse(json.replace(SECRET, '$1$2[removed]')) as Partial<ErrorEvent>) };
}
