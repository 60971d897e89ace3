import { Subscription } from 'rxjs';
import type { AnalyticsEventRecord } from '../../analytics/analytics.model';
import { withoutSecrets } from '../../analytics/without-secrets';
import type { TrackerConfig } from '../tracking-tag.model';
import { TrackerBuilder } from './tracker-builder';

/** What Google's two libraries have in common. Each subclass speaks its library's commands. */
export abstract class GoogleBuilder extends TrackerBuilder {
  protected abstract readonly global: 'ga' | 'gtag';
  protected abstract readonly source: { id: string; src: string };
  protected nativeId = '';
  private wanted: TrackerConfig[] = [];
  /** The trackers that the library has been told about. */
  private running: TrackerConfig[] = [];
  private readonly tokensSeen = new Set<string>();
  private script?: HTMLScriptElement;
  private state: 'waiting' | 'ready' | 'removed' = 'waiting';
  private forwarding?: Subscription;

  load(trackers: TrackerConfig[], nativeId: string): void {
    // A global that is not ours belongs to a tag that the host page brought along.
    if (this.state === 'removed' || (!this.script && this.window[this.global])) return;
    this.wanted = trackers;
    this.nativeId = nativeId;
    this.script ??= this.addScript(this.source.id, this.source.src, () => {
      if (this.state === 'removed') return;
      this.state = 'ready';
      this.setupTag();
      this.startTracking();
    });
    if (this.state === 'ready') this.startTracking();
  }

  pause(): void {
    this.forwarding?.unsubscribe();
    this.forwarding = undefined;
    // The libraries also report by themselves; this flag is their own switch against that.
    for (const { token } of this.wanted) this.window[`ga-disable-${token}`] = true;
    for (const tracker of this.running) this.retire?.(tracker);
    this.wanted = [];
    this.running = [];
  }

  remove(): void {
    if (!this.script) return;
    this.pause();
    this.state = 'removed';
    this.script.remove();
    this.window[this.global] = undefined;
    const sessions = [...this.tokensSeen].flatMap((token) => [`_ga_${token}`, `_ga_${token.replace(/^G-/, '')}`]);
    this.deleteCookies(['_ga', '_gid', '_gat', ...sessions]);
  }

  protected abstract setupTag(): void;
  protected abstract create(tracker: TrackerConfig): void;
  protected retire?(tracker: TrackerConfig): void;
  protected abstract handleEvent(record: AnalyticsEventRecord, tracker: TrackerConfig): void;
  protected abstract handlePageView(path: string, tracker: TrackerConfig): void;

  /** Left alone, the libraries report the address bar as it stands, tokens included. */
  protected get safeLocation(): string {
    const { origin, pathname, search } = this.window.location;
    return origin + withoutSecrets(pathname + search);
  }

  private startTracking(): void {
    const added = this.wanted.filter(({ token }) => !this.running.some((tracker) => tracker.token === token));
    this.running = this.wanted;
    for (const tracker of added) {
      this.tokensSeen.add(tracker.token);
      this.window[`ga-disable-${tracker.token}`] = false;
      this.create(tracker);
    }
    if (this.forwarding || this.running.length === 0) return;
    this.forwarding = new Subscription();
    this.forwarding.add(
      this.stream.event$.subscribe((record) => this.running.forEach((tracker) => this.handleEvent(record, tracker))),
    );
    this.forwarding.add(
      this.stream.pageView$.subscribe(({ page_path }) =>
        this.running.forEach((tracker) => this.handlePageView(page_path, tracker)),
      ),
    );
  }
}
