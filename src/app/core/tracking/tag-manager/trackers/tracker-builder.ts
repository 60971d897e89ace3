import { inject } from '@angular/core';
import { WindowToken } from '@core/device/browser/window.token';
import { merge, Subscription, tap } from 'rxjs';
import { AnalyticsDataStream } from '../../analytics/analytics-data-stream.service';
import type { AnalyticsEventRecord } from '../../analytics/analytics.model';
import type { TrackerConfig } from '../tracking-tag.model';

type Command = ((...command: unknown[]) => void) & { q?: unknown[]; l?: number };

/** The globals through which the trackers' scripts are spoken to. */
export interface TrackerWindow extends Window {
  [optOut: `ga-disable-${string}`]: boolean | undefined;
  dataLayer?: unknown[];
  gtag?: Command;
  GoogleAnalyticsObject?: string;
  ga?: Command;
  hj?: Command;
  _hjSettings?: { hjid: string; hjsv: number };
}

/** Holds commands until a tracker's script takes them over. */
export function commandQueue(): Command {
  const queue: Command = (...command) => void (queue.q ??= []).push(command);
  return queue;
}

/** One kind of tracker. Its script is added at most once in a page's life. */
export abstract class TrackerBuilder {
  protected readonly window = inject(WindowToken) as TrackerWindow;
  private readonly stream = inject(AnalyticsDataStream);
  private forwarding?: Subscription;

  /** Starts the trackers, or changes the list of those already running. */
  abstract load(trackers: TrackerConfig[], nativeId: string): void;
  /** Sends nothing ever again, and deletes what the tracker has stored. */
  abstract remove(): void;

  /** Sends nothing until the next `load`. */
  pause(): void {
    this.forwarding?.unsubscribe();
    this.forwarding = undefined;
  }

  protected get isForwarding(): boolean {
    return !!this.forwarding;
  }

  /** Begins with the latest event and the page on show. */
  protected forward(viewPage: (path: string) => void, tell?: (record: AnalyticsEventRecord) => void): void {
    this.forwarding ??= new Subscription();
    this.forwarding.add(
      merge(
        this.stream.event$.pipe(tap(tell)),
        this.stream.pageView$.pipe(tap(({ page_path }) => viewPage(page_path))),
      ).subscribe(),
    );
  }

  protected addScript(id: string, src: string): HTMLScriptElement {
    const { document } = this.window;
    const script = Object.assign(document.createElement('script'), { id, src, async: true });
    script.onerror = (error) => console.warn(error);
    document.head.append(script);
    return script;
  }

  /** The trackers set their cookies on the widest domain that they can, so every one is tried. */
  protected deleteCookies(names: readonly string[]): void {
    const labels = this.window.location.hostname.split('.');
    const domains = ['', ...labels.map((_, index) => `; domain=${labels.slice(index).join('.')}`)];
    for (const name of names) {
      for (const domain of domains) {
        this.window.document.cookie = `${encodeURIComponent(name)}=; max-age=0; path=/${domain}`;
      }
    }
  }
}
