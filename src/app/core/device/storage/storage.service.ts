import { inject, Service } from '@angular/core';
import { isDeepEqual } from '@core/util/collections/is-deep-equal';
import { defer, distinctUntilChanged, filter, fromEvent, map, merge, startWith, Subject, type Observable } from 'rxjs';
import { WindowToken } from '../browser/window.token';
import { fromRecordText, toRecordText } from './record-text';
import { tryStorage } from './try-storage';

/**
 * Small records in local storage, which all tabs share. Nothing is cached, because another tab may change a record at
 * any time. Nothing throws: if the browser can't store a value, it is kept in memory for this visit. Values are
 * `unknown`, because another version of the app may have written them.
 */
@Service()
export class StorageService {
  private readonly window = inject(WindowToken);
  private readonly unsavedValues = new Map<string, string>();
  /** Emits each key that this tab writes. */
  private readonly writtenKeys$ = new Subject<string>();

  /**
   * Emits when another tab may have changed something. A suspended tab gets no `storage` event, and neither does a page
   * in the browser's back/forward cache. So this also emits when the page becomes visible.
   */
  readonly changesInOtherTab$ = defer(() =>
    merge(
      fromEvent(this.window, 'storage'),
      fromEvent(document, 'visibilitychange'),
      fromEvent(this.window, 'pageshow'),
    ),
  );

  /** Emits the stored value, and then each value that another tab stores instead. */
  watch(key: string): Observable<unknown> {
    const otherTabs$ = this.changesInOtherTab$.pipe(
      startWith(undefined),
      map(() => true),
    );
    // The values that this tab stores are not emitted. They are needed only for `distinctUntilChanged`, which compares
    // the next value from another tab with them.
    const thisTab$ = this.writtenKeys$.pipe(
      filter((writtenKey) => writtenKey === key),
      map(() => false),
    );
    return merge(otherTabs$, thisTab$).pipe(
      map((isFromOtherTab) => ({ isFromOtherTab, value: this.getFromStorage(key) })),
      distinctUntilChanged((last, next) => isDeepEqual(last.value, next.value)),
      filter(({ isFromOtherTab }) => isFromOtherTab),
      map(({ value }) => value),
    );
  }

  setStorageItem(key: string, value: unknown): void {
    const text = toRecordText(value);
    this.unsavedValues.set(key, text);
    tryStorage(() => {
      this.window.localStorage.setItem(key, text);
      this.unsavedValues.delete(key);
    });
    this.writtenKeys$.next(key);
  }

  getFromStorage(key: string): unknown {
    const text = this.unsavedValues.get(key) ?? tryStorage(() => this.window.localStorage.getItem(key));
    if (!text) return undefined;
    const value = fromRecordText(text);
    if (value !== null) return value;
    this.removeFromStorage(key);
    return undefined;
  }

  /** Returns all keys with this ending, such as the keys of all events' logins. */
  findKeys(ending: string): string[] {
    const saved = tryStorage(() => Object.keys(this.window.localStorage)) ?? [];
    return [...new Set([...saved, ...this.unsavedValues.keys()])].filter((key) => key.endsWith(ending));
  }

  removeFromStorage(key: string): void {
    this.unsavedValues.delete(key);
    tryStorage(() => this.window.localStorage.removeItem(key));
  }
}
