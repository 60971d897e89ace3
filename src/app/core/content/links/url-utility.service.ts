import { inject, Service } from '@angular/core';
import { isApiUrl } from '@core/api/http/api-urls';
import { parseUrl } from '@core/api/http/parse-url';
import { AppCoreSelectors } from '@core/app/app-core.selectors';
import { EnvironmentService } from '@core/app/environment/environment.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { latinDigits } from '@core/util/text/latin-digits';
import { Store } from '@ngrx/store';
import { customDomainUrl } from './custom-domain';
import { DownloadService } from './download.service';
import { OutsidePageService } from './outside-page.service';
import { safeDecodeUriComponent } from './safe-decode-uri-component';
import { parseLink } from './safe-url';

/**
 * Opens a link of any kind: a page of this event, a file of the API, a meeting, an e-mail address or an external page.
 */
@Service()
export class UrlUtilityService {
  private readonly downloads = inject(DownloadService);
  private readonly environment = inject(EnvironmentService);
  private readonly outsidePages = inject(OutsidePageService);
  private readonly store = inject(Store);
  private readonly appSettings = this.store.selectSignal(AppCoreSelectors.selectAppSettings);

  /**
   * Never fails. Ignores a link that is empty or would run a script. If the link had to be fetched first, pass the URL
   * of the page on which the user requested the link as `requestedOn`. The link then doesn't replace a page that the
   * user has opened since.
   */
  async open(link: string | null | undefined, requestedOn = location.href): Promise<void> {
    const url = parseLink(link);
    if (!link || !url) return;
    const hasLeftPage = location.href !== requestedOn;
    if (url.protocol === 'mailto:' || this.isMeetingUrl(link)) this.outsidePages.openInSystem(link, hasLeftPage);
    else if (isApiUrl(url.href)) await this.downloads.download(url.href, requestedOn);
    else if (this.isAppUrl(link)) this.openInApp(link);
    else this.outsidePages.open(link, hasLeftPage);
  }

  openPhoneNumber(phoneNumber: string): void {
    // Removes the "(0)" in "+44 (0)20 …", which is only for calls within the country. In Italy, it is part of the
    // number.
    const number = latinDigits(phoneNumber.normalize('NFKC')).replace(/^(\D*(?:\+|00)\D*(?!39)\d{1,3}\D*)\(0\)/, '$1');
    this.outsidePages.open(`tel:${number.replace(/[^\d+]/g, '')}`);
  }

  openEmail(address: string): void {
    this.outsidePages.openInSystem(`mailto:${address}`);
  }

  /**
   * Whether the link opens within the app: a path that starts with "/", or a URL of the open event on any host that
   * serves the app.
   */
  isAppUrl(link: string): boolean {
    const url = parseLink(link);
    if (!url) return false;
    const page = parseUrl('/');
    const isOwnHost = url.protocol === page?.protocol && url.host === page.host;
    if (isOwnHost && link.trim().startsWith('/') && !/^\s*\/[/\\]/.test(link)) return true;

    const settings = this.appSettings();
    const appHosts = [page?.host, customDomainUrl(settings?.custom_domains)?.host];
    const isAppHost = appHosts.includes(url.host) || isOnDomain(url, this.environment.pelvaroUrl);
    return isAppHost && !!settings && url.pathname.split('/')[1]?.toLowerCase() === settings.url_name.toLowerCase();
  }

  isMeetingUrl(link: string): boolean {
    const url = parseLink(link);
    return !!url && isOnDomain(url, this.environment.meetingUrl);
  }

  openInApp(link: string): void {
    const url = parseLink(link);
    if (!url) return;
    // Decodes the segments, because the router encodes them again.
    const urlSegments = url.pathname.split('/').map(safeDecodeUriComponent);
    const queryParams = this.stringToQueryParams(url.search);
    this.store.dispatch(NavigationActions.goToPage({ urlSegments, extras: { info: 'by tap', queryParams } }));
  }

  stringToQueryParams(query: string | undefined): Record<string, string[]> {
    const params = new URLSearchParams(query);
    return Object.fromEntries([...params.keys()].map((name) => [name, params.getAll(name)]));
  }
}

function isOnDomain({ hostname }: URL, domain: string): boolean {
  return !!domain && `.${hostname}`.endsWith(`.${domain.toLowerCase()}`);
}
