import { inject, Service } from '@angular/core';
import { WindowToken } from '../window/window.token';
import { fromRecordText, toRecordText } from './record-text';

/**
 * Small records in local storage. `put`, `get` and `clear` go through a memory cache; the other three do not,
 * and each key is used one way only. Nothing here throws: what the device refuses to keep lasts for this visit.
 * Values come back as `unknown`, since another version of the app may have written them.
 */
@Service()
export class StorageService {
  private readonly window = inject(WindowToken);
  private readonly cache = new Map<string, unknown>();
  private readonly unsaved = new Map<string, string>();
  private hasWarned = false;

  put(key: string, value: unknown): void {
    this.cache.set(key, value);
    this.setStorageItem(key, value);
  }

  get(key: string): unknown {
    if (!this.cache.has(key)) this.cache.set(key, this.getFromStorage(key));
    return this.cache.get(key);
  }

  clear(key: string): void {
    this.cache.delete(key);
    this.removeFromStorage(key);
  }

  setStorageItem(key: string, value: unknown): void {
    const text = toRecordText(value);
    this.unsaved.set(key, text);
    this.withStorage((storage) => {
      storage.setItem(key, text);
      this.unsaved.delete(key);
    });
  }

  getFromStorage(key: string): unknown {
    const text = this.unsaved.get(key) ?? this.withStorage((storage) => storage.getItem(key));
    if (!text) return undefined;
    const value = fromRecordText(text);
    if (value !== null) return value;
    this.clear(key);
    return undefined;
  }

  /** The keys of all events' records of one kind, which end alike. */
  findKeys(ending: string): string[] {
    const saved = this.withStorage((storage) => Object.keys(storage)) ?? [];
    return [...new Set([...saved, ...this.unsaved.keys()])].filter((key) => key.endsWith(ending));
  }

  removeFromStorage(key: string): void {
    this.unsaved.delete(key);
    this.withStorage((storage) => storage.removeItem(key));
  }

  /** Even reading `localStorage` throws where the browser blocks site data. */
  private withStorage<T>(use: (storage: Storage) => T): T | undefined {
    try {
      return use(this.window.localStorage);
    } catch (error) {
      if (!this.hasWarned) console.warn('Device storage is full or unavailable.', error);
      this.hasWarned = true;
      return undefined;
    }
  }
}
