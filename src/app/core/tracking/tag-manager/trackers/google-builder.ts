import { inject } from '@angular/core';
import { TitleService } from '@core/app/title/title.service';
import { withoutSecrets } from '@core/authentication/without-secrets';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import type { AnalyticsEventRecord } from '../../analytics/analytics.model';
import type { TrackerConfig } from '../tracking-tag.model';
import { TrackerBuilder } from './tracker-builder';

/** The common part of Google's two tracking libraries. Subclasses send the commands of one library. */
export abstract class GoogleBuilder extends TrackerBuilder {
  protected abstract readonly globalName: 'ga' | 'gtag';
  protected abstract readonly source: { id: string; src: string };
  private readonly titles = inject(TitleService);
  private trackers: TrackerConfig[] = [];
  private readonly tokensSeen = new Set<string>();
  private script?: HTMLScriptElement;
  private isRemoved = false;

  load(trackers: TrackerConfig[], nativeId: string): void {
    // Does nothing if another script has already defined the global, because it then belongs to a tag of the host page.
    if (this.isRemoved || (!this.script && this.window[this.globalName])) return;
    if (!this.script) {
      // Queues the commands until the script has loaded.
      this.setupTag();
      this.script = this.addScript(this.source.id, this.source.src);
    }
    const added = trackers.filter(({ token }) => !this.trackers.some((tracker) => tracker.token === token));
    this.trackers = trackers;
    for (const tracker of added) {
      this.tokensSeen.add(tracker.token);
      this.window[`ga-disable-${tracker.token}`] = false;
      this.create(tracker, nativeId);
      // Reports the visible page to a tracker that was added after a login. The other trackers have reported it
      // already.
      this.forward(
        (path) => this.handlePageView(path, tracker),
        (record) => this.handleEvent(record, tracker),
      );
    }
  }

  override pause(): void {
    super.pause();
    for (const tracker of this.trackers) {
      // The libraries also send hits by themselves. They stop if this flag is set.
      this.window[`ga-disable-${tracker.token}`] = true;
      this.retire?.(tracker);
    }
    this.trackers = [];
  }

  remove(): void {
    if (!this.script) return;
    this.pause();
    this.isRemoved = true;
    this.script.remove();
    this.window[this.globalName] = undefined;
    // Deletes the common cookies, and the cookies named after the tokens of these trackers. Keeps other trackers'
    // cookies, because the organiser's website may share the domain, and other events have their own consent.
    const sessions = [...this.tokensSeen].flatMap((token) => [`_ga_${token}`, `_ga_${token.replace(/^G-/, '')}`]);
    this.deleteCookies(['_ga', '_gid', '_gat', ...sessions]);
  }

  protected abstract setupTag(): void;
  protected abstract create(tracker: TrackerConfig, nativeId: string): void;
  protected retire?(tracker: TrackerConfig): void;
  protected abstract handleEvent(record: AnalyticsEventRecord, tracker: TrackerConfig): void;
  protected abstract handlePageView(path: string, tracker: TrackerConfig): void;

  /** The URL without tokens. By default, the libraries would report the full URL. */
  protected get safeLocation(): string {
    const { origin, pathname, search } = this.window.location;
    return origin + withoutSecrets(pathname + search);
  }

  /**
   * The document's title without the number of unread messages. Returns the URL instead for a private note, or while
   * the page has no title.
   */
  protected get safeTitle(): string {
    const isNote = this.window.location.pathname.split('/')[2] === ROUTE_PATHS.note;
    const pageTitle = this.titles.pageTitle();
    if (!pageTitle || isNote) return this.safeLocation;
    const { title } = this.window.document;
    return title.startsWith(pageTitle) ? title : title.replace(/^\(\d+\) /, '');
  }
}
