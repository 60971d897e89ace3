import { inject } from '@angular/core';
import { WindowToken } from '@core/device/browser/window.token';
import { merge, Subscription, tap } from 'rxjs';
import { AnalyticsDataStream } from '../../analytics/analytics-data-stream.service';
import type { AnalyticsEventRecord } from '../../analytics/analytics.model';
import type { TrackerConfig } from '../tracking-tag.model';

type Command = ((...command: unknown[]) => void) & { q?: unknown[]; l?: number };

/** The window with the global variables of the trackers' scripts. */
export interface TrackerWindow extends Window {
  [optOut: `ga-disable-${string}`]: boolean | undefined;
  dataLayer?: unknown[];
  gtag?: Command;
  GoogleAnalyticsObject?: string;
  ga?: Command;
  hj?: Command;
  _hjSettings?: { hjid: string; hjsv: number };
}

/** Returns a function that queues commands until a tracker's script has loaded. */
export function createCommandQueue(): Command {
  const queue: Command = (...command) => void (queue.q ??= []).push(command);
  return queue;
}

/** One kind of tracker. Its script is added at most once until the page reloads. */
export abstract class TrackerBuilder {
  protected readonly window = inject(WindowToken) as TrackerWindow;
  private readonly stream = inject(AnalyticsDataStream);
  private forwarding?: Subscription;

  /** Starts the trackers, or changes the list of running trackers. */
  abstract load(trackers: TrackerConfig[], nativeId: string): void;
  /** Stops the trackers permanently, and deletes their cookies. */
  abstract remove(): void;

  /** Stops the trackers until the next `load`. */
  pause(): void {
    this.forwarding?.unsubscribe();
    this.forwarding = undefined;
  }

  protected get isForwarding(): boolean {
    return !!this.forwarding;
  }

  /** Forwards all records to a tracker, beginning with the latest event and the visible page. */
  protected forward(viewPage: (path: string) => void, sendEvent?: (record: AnalyticsEventRecord) => void): void {
    this.forwarding ??= new Subscription();
    this.forwarding.add(
      merge(
        this.stream.event$.pipe(tap(sendEvent)),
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

  /** Tries all parent domains, because trackers set their cookies on the widest possible domain. */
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
