import { Service } from '@angular/core';
import { withoutSecrets } from '../../analytics/without-secrets';
import type { TrackerConfig } from '../tracking-tag.model';
import { commandQueue, TrackerBuilder } from './tracker-builder';

const VERSION = 6;

const COOKIES = [
  '_hjClosedSurveyInvites',
  '_hjDonePolls',
  '_hjMinimizedPolls',
  '_hjShownFeedbackMessage',
  '_hjSessionTooLarge',
  '_hjSessionRejected',
  '_hjSessionResumed',
  '_hjid',
  '_hjRecordingLastActivity',
  '_hjTLDTest',
  '_hjUserAttributesHash',
  '_hjCachedUserAttributes',
  '_hjLocalStorageTest',
  '_hjIncludedInPageviewSample',
  '_hjIncludedInSessionSample',
  '_hjAbsoluteSessionInProgress',
  '_hjFirstSeen',
  '_hjViewportId',
  '_hjRecordingEnabled',
];

@Service()
export class HotjarBuilderService extends TrackerBuilder {
  private script?: HTMLScriptElement;

  load([tracker]: TrackerConfig[]): void {
    if (!tracker || (!this.script && this.window.hj)) return;
    if (!this.script) {
      // It records the address bar by itself. An e-mailed link leads on to a login, which starts the trackers again.
      const address = this.window.location.pathname + this.window.location.search;
      if (withoutSecrets(address) !== address) return;
      this.window.hj = commandQueue();
      this.window._hjSettings = { hjid: tracker.token, hjsv: VERSION };
      const src = `https://static.hotjar.com/c/hotjar-${encodeURIComponent(tracker.token)}.js?sv=${VERSION}`;
      this.script = this.addScript('hotjar', src);
    }
    // Until the script has arrived, these wait in the queue.
    this.forward((path) => this.window.hj?.('vpv', path));
  }

  remove(): void {
    this.pause();
    this.deleteCookies(COOKIES);
  }
}
