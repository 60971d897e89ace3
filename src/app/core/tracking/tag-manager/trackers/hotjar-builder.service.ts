import { Service } from '@angular/core';
import { withoutSecrets } from '@core/authentication/without-secrets';
import type { TrackerConfig } from '../tracking-tag.model';
import { createCommandQueue, TrackerBuilder } from './tracker-builder';

const VERSION = 6;

@Service()
export class HotjarBuilderService extends TrackerBuilder {
  private script?: HTMLScriptElement;
  /** Until this is `true`, `hj` only queues its commands. */
  private hasScriptLoaded = false;
  private visiblePage?: string;

  load([tracker]: TrackerConfig[]): void {
    if (!tracker || this.isForwarding || (!this.script && this.window.hj)) return;
    this.forward((path) => this.viewPage(path, tracker.token));
  }

  /**
   * The script automatically reports the page on which it loads. So until the script has loaded, this method reports
   * only pages that the user has left.
   */
  private viewPage(path: string, token: string): void {
    if (this.script) this.window.hj?.('vpv', this.hasScriptLoaded ? path : this.visiblePage);
    else this.start(token);
    this.visiblePage = path;
  }

  private start(token: string): void {
    // Hotjar records the URL. If the URL contains a token, as in a link from an e-mail, Hotjar starts on the next page
    // instead.
    const url = this.window.location.pathname + this.window.location.search;
    if (withoutSecrets(url) !== url) return;
    this.window.hj = createCommandQueue();
    this.window._hjSettings = { hjid: token, hjsv: VERSION };
    const src = `https://static.hotjar.com/c/hotjar-${encodeURIComponent(token)}.js?sv=${VERSION}`;
    this.script = this.addScript('hotjar', src);
    this.script.addEventListener('load', () => (this.hasScriptLoaded = true));
  }

  remove(): void {
    this.pause();
    const names = this.window.document.cookie.split('; ').map((cookie) => cookie.split('=')[0] ?? '');
    // Some cookie names end with the site's id. Keeps the cookies of other sites, because the organiser's website may
    // share the domain.
    const site = `_${this.window._hjSettings?.hjid}`;
    this.deleteCookies(names.filter((name) => /^_hj[a-z]+$/i.test(name.replace(site, ''))));
  }
}
