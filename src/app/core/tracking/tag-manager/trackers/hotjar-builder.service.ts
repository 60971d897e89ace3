import { Service } from '@angular/core';
import { withoutSecrets } from '@core/authentication/without-secrets';
import type { TrackerConfig } from '../tracking-tag.model';
import { commandQueue, TrackerBuilder } from './tracker-builder';

const VERSION = 6;

@Service()
export class HotjarBuilderService extends TrackerBuilder {
  private script?: HTMLScriptElement;
  /** Until then, the commands wait in a queue. */
  private hasScriptArrived = false;
  private pageOnShow?: string;

  load([tracker]: TrackerConfig[]): void {
    if (!tracker || this.isForwarding || (!this.script && this.window.hj)) return;
    this.forward((path) => this.viewPage(path, tracker.token));
  }

  /** The script counts the page on which it arrives by itself. So until then, only those that were left are told. */
  private viewPage(path: string, token: string): void {
    if (this.script) this.window.hj?.('vpv', this.hasScriptArrived ? path : this.pageOnShow);
    else this.start(token);
    this.pageOnShow = path;
  }

  private start(token: string): void {
    // It records the address bar by itself. An e-mailed link leads on to another page.
    const address = this.window.location.pathname + this.window.location.search;
    if (withoutSecrets(address) !== address) return;
    this.window.hj = commandQueue();
    this.window._hjSettings = { hjid: token, hjsv: VERSION };
    const src = `https://static.hotjar.com/c/hotjar-${encodeURIComponent(token)}.js?sv=${VERSION}`;
    this.script = this.addScript('hotjar', src);
    this.script.addEventListener('load', () => (this.hasScriptArrived = true));
  }

  remove(): void {
    this.pause();
    const names = this.window.document.cookie.split('; ').map((cookie) => cookie.split('=')[0] ?? '');
    // Some end with the id of their site. The organiser's website may share the domain, and have others.
    const site = `_${this.window._hjSettings?.hjid}`;
    this.deleteCookies(names.filter((name) => /^_hj[a-z]+$/i.test(name.replace(site, ''))));
  }
}
