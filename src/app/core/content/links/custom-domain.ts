import { parseUrl } from '@core/api/http/parse-url';

/** Returns an event's `custom_domains`, which is a host or a URL, as a base URL with a trailing slash. */
export function customDomainUrl(customDomains: string | null | undefined): URL | undefined {
  const text = customDomains?.trim().replace(/\/+$/, '');
  return text ? parseUrl(/^https?:\/\//i.test(text) ? `${text}/` : `https://${text}/`) : undefined;
}
