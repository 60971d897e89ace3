import { TestBed } from '@angular/core/testing';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { WindowToken } from '../browser/window.token';
import { StorageService } from './storage.service';

describe('StorageService', () => {
  afterEach(() => {
    vi.restoreAllMocks();
    localStorage.clear();
  });

  it.each([
    ['on', '{"$$_":"on"}'],
    [false, '{"$$_":false}'],
    [[1, 2], '[1,2]'],
    [{ a: 1 }, '{"a":1}'],
  ])('stores %j as %s', (value, text) => {
    const storage = TestBed.inject(StorageService);
    storage.setStorageItem('key', value);
    expect(localStorage.getItem('key')).toBe(text);
    expect(storage.getFromStorage('key')).toEqual(value);
  });

  it.each(['on', 'null', '{"cut":'])('removes the unreadable entry %s', (text) => {
    localStorage.setItem('key', text);
    expect(TestBed.inject(StorageService).getFromStorage('key')).toBeUndefined();
    expect(localStorage.getItem('key')).toBeNull();
  });

  it('emits what other tabs have stored, also when this tab becomes visible, but not its own values', () => {
    const storage = TestBed.inject(StorageService);
    const seen: unknown[] = [];
    const following = storage.watch('key').subscribe((value) => seen.push(value));
    localStorage.setItem('key', '[1]');
    window.dispatchEvent(new StorageEvent('storage', { key: 'key' }));
    window.dispatchEvent(new StorageEvent('storage', { key: 'another' }));
    localStorage.removeItem('key');
    document.dispatchEvent(new Event('visibilitychange'));
    storage.setStorageItem('key', 'its own');
    document.dispatchEvent(new Event('visibilitychange'));
    following.unsubscribe();
    expect(seen).toEqual([undefined, [1], undefined]);
  });

  it('keeps values in memory if the browser blocks storage', () => {
    vi.spyOn(console, 'warn').mockReturnValue();
    const blocked = {
      get localStorage() {
        throw new DOMException('Denied', 'SecurityError');
      },
    };
    TestBed.overrideProvider(WindowToken, { useValue: blocked });
    const storage = TestBed.inject(StorageService);
    storage.setStorageItem('key', 'kept');
    expect(storage.getFromStorage('key')).toBe('kept');
    storage.removeFromStorage('key');
    expect(storage.getFromStorage('key')).toBeUndefined();
  });
});
