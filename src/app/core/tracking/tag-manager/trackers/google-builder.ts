import { inject } from '@angular/core';
import { TitleService } from '@core/app/title/title.service';
import { withoutSecrets } from '@core/authentication/without-secrets';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import type { AnalyticsEventRecord } from '../../analytics/analytics.model';
import type { TrackerConfig } from '../tracking-tag.model';
import { TrackerBuilder } from './tracker-builder';

/** What Google's two libraries have in common. Each subclass speaks its library's commands. */
export abstract class GoogleBuilder extends TrackerBuilder {
  protected abstract readonly global: 'ga' | 'gtag';
  protected abstract readonly source: { id: string; src: string };
  private readonly titles = inject(TitleService);
  private trackers: TrackerConfig[] = [];
  private readonly tokensSeen = new Set<string>();
  private script?: HTMLScriptElement;
  private isRemoved = false;

  load(trackers: TrackerConfig[], nativeId: string): void {
    // A global that is not ours belongs to a tag that the host page brought along.
    if (this.isRemoved || (!this.script && this.window[this.global])) return;
    if (!this.script) {
      // Until the script has arrived, the commands wait in a queue.
      this.setupTag();
      this.script = this.addScript(this.source.id, this.source.src);
    }
    const added = trackers.filter(({ token }) => !this.trackers.some((tracker) => tracker.token === token));
    this.trackers = trackers;
    for (const tracker of added) {
      this.tokensSeen.add(tracker.token);
      this.window[`ga-disable-${tracker.token}`] = false;
      this.create(tracker, nativeId);
      // One that a login adds has yet to hear of the page on show, while the others have counted it.
      this.forward(
        (path) => this.handlePageView(path, tracker),
        (record) => this.handleEvent(record, tracker),
      );
    }
  }

  override pause(): void {
    super.pause();
    for (const tracker of this.trackers) {
      // The libraries also report by themselves; this flag is their own switch against that.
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
    this.window[this.global] = undefined;
    // Not all that begin so: the organiser's website may share the domain, and other events have consent of their own.
    const sessions = [...this.tokensSeen].flatMap((token) => [`_ga_${token}`, `_ga_${token.replace(/^G-/, '')}`]);
    this.deleteCookies(['_ga', '_gid', '_gat', ...sessions]);
  }

  protected abstract setupTag(): void;
  protected abstract create(tracker: TrackerConfig, nativeId: string): void;
  protected retire?(tracker: TrackerConfig): void;
  protected abstract handleEvent(record: AnalyticsEventRecord, tracker: TrackerConfig): void;
  protected abstract handlePageView(path: string, tracker: TrackerConfig): void;

  /** Left alone, the libraries report the address bar as it stands, tokens included. */
  protected get safeLocation(): string {
    const { origin, pathname, search } = this.window.location;
    return origin + withoutSecrets(pathname + search);
  }

  /**
   * The document's title without the number of unread messages, unless it is that of a private note, or still that of
   * the page before.
   */
  protected get safeTitle(): string {
    const isNote = this.window.location.pathname.split('/')[2] === ROUTE_PATHS.note;
    const pageTitle = this.titles.pageTitle();
    if (!pageTitle || isNote) return this.safeLocation;
    const { title } = this.window.document;
    return title.startsWith(pageTitle) ? title : title.replace(/^\(\d+\) /, '');
  }
}
