import { TestBed } from '@angular/core/testing';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { WindowToken } from '../window/window.token';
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
    storage.put('key', value);
    expect(localStorage.getItem('key')).toBe(text);
    expect(storage.getFromStorage('key')).toEqual(value);
  });

  it.each(['on', 'null', '{"cut":'])('removes the unreadable entry %s', (text) => {
    localStorage.setItem('key', text);
    expect(TestBed.inject(StorageService).get('key')).toBeUndefined();
    expect(localStorage.getItem('key')).toBeNull();
  });

  it('answers from memory, even "nothing", until the key is cleared', () => {
    const storage = TestBed.inject(StorageService);
    storage.get('key');
    storage.setStorageItem('key', 1);
    expect([storage.get('key'), storage.getFromStorage('key')]).toEqual([undefined, 1]);
    storage.clear('key');
    storage.setStorageItem('key', 2);
    expect(storage.get('key')).toBe(2);
  });

  it('keeps for the visit what a blocked storage refuses', () => {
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
    storage.clear('key');
    expect(storage.get('key')).toBeUndefined();
  });
});
