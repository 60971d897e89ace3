import type { AppSettings } from '@core/app/app-settings.model';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { customDomainUrl } from '@core/content/links/custom-domain';

/** Returns the person's badge code. If they have no code, returns the URL of their page in the app. */
export function getQrData(
  person: Pick<AuthenticatedPerson, 'id' | 'badge_code'>,
  app: Pick<AppSettings, 'url_name' | 'custom_domains'>,
  siteUrl: string,
): string {
  const base = customDomainUrl(app.custom_domains)?.href ?? siteUrl.replace(/\/?$/, '/');
  return person.badge_code || `${base}${app.url_name}/people/${person.id}`;
}
