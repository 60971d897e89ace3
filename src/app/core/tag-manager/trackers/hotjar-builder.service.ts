import { Service } from '@angular/core';
import { withoutSecrets } from '../../analytics/without-secrets';
import type { TrackerConfig } from '../tracking-tag.model';
import { commandQueue, TrackerBuilder } from './tracker-builder';

const VERSION = 6;

@Service()
export class HotjarBuilderService extends TrackerBuilder {
  private script?: HTMLScriptElement;

  load([tracker]: TrackerConfig[]): void {
    if (!tracker || (!this.script && this.window.hj)) return;
    let counted = '';
    if (!this.script) {
      // It records the address bar by itself. An e-mailed link leads on to a login, which starts the trackers again.
      const address = this.window.location.pathname + this.window.location.search;
      if (withoutSecrets(address) !== address) return;
      // It counts the page on which it starts by itself.
      counted = address;
      this.window.hj = commandQueue();
      this.window._hjSettings = { hjid: tracker.token, hjsv: VERSION };
      const src = `https://static.hotjar.com/c/hotjar-${encodeURIComponent(tracker.token)}.js?sv=${VERSION}`;
      this.script = this.addScript('hotjar', src);
    }
    // Until the script has arrived, these wait in the queue.
    this.forward((path) => {
      if (path !== counted) this.window.hj?.('vpv', path);
      counted = '';
    });
  }

  remove(): void {
    this.pause();
    const names = this.window.document.cookie.split('; ').map((cookie) => cookie.split('=')[0] ?? '');
    // Some end with the id of their site. The organiser's website may share the domain, and have others.
    const site = `_${this.window._hjSettings?.hjid}`;
    this.deleteCookies(names.filter((name) => /^_hj[a-z]+$/i.test(name.replace(site, ''))));
  }
}
