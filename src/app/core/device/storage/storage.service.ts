import { inject, Service } from '@angular/core';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { defer, distinctUntilChanged, filter, fromEvent, map, merge, startWith, Subject, type Observable } from 'rxjs';
import { WindowToken } from '../browser/window.token';
import { fromRecordText, toRecordText } from './record-text';
import { tryStorage } from './try-storage';

/**
 * Small records in local storage, which all tabs share. It is read afresh each time: what a tab remembers, another may
 * have changed. Nothing here throws: what the device refuses to keep lasts for this visit. Values come back as
 * `unknown`, since another version of the app may have written them.
 */
@Service()
export class StorageService {
  private readonly window = inject(WindowToken);
  private readonly unsaved = new Map<string, string>();
  /** The keys that this tab writes to. */
  private readonly written$ = new Subject<string>();

  /**
   * Emits when another tab may have changed something. The browser's own event reaches neither a tab that sleeps nor a
   * page that "Back" brings to life again, so these look once they are seen.
   */
  readonly changedInOtherTab$ = defer(() =>
    merge(
      fromEvent(this.window, 'storage'),
      fromEvent(document, 'visibilitychange'),
      fromEvent(this.window, 'pageshow'),
    ),
  );

  /** What is stored now, and then whatever another tab stores in its place. */
  watch(key: string): Observable<unknown> {
    const looks$ = this.changedInOtherTab$.pipe(
      startWith(undefined),
      map(() => true),
    );
    // What this tab stores itself is no news to it.
    const own$ = this.written$.pipe(
      filter((written) => written === key),
      map(() => false),
    );
    return merge(looks$, own$).pipe(
      map((isNews) => ({ isNews, value: this.getFromStorage(key) })),
      distinctUntilChanged((last, next) => isDeepEqual(last.value, next.value)),
      filter(({ isNews }) => isNews),
      map(({ value }) => value),
    );
  }

  setStorageItem(key: string, value: unknown): void {
    const text = toRecordText(value);
    this.unsaved.set(key, text);
    tryStorage(() => {
      this.window.localStorage.setItem(key, text);
      this.unsaved.delete(key);
    });
    this.written$.next(key);
  }

  getFromStorage(key: string): unknown {
    const text = this.unsaved.get(key) ?? tryStorage(() => this.window.localStorage.getItem(key));
    if (!text) return undefined;
    const value = fromRecordText(text);
    if (value !== null) return value;
    this.removeFromStorage(key);
    return undefined;
  }

  /** The keys of all events' records of one kind, which end alike. */
  findKeys(ending: string): string[] {
    const saved = tryStorage(() => Object.keys(this.window.localStorage)) ?? [];
    return [...new Set([...saved, ...this.unsaved.keys()])].filter((key) => key.endsWith(ending));
  }

  removeFromStorage(key: string): void {
    this.unsaved.delete(key);
    tryStorage(() => this.window.localStorage.removeItem(key));
  }
}
