import { inject, Injectable } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ApiClient } from '@core/api/http/api-client.service';
import { apiPath } from '@core/api/http/api-path';
import type { TablePage } from '@core/api/http/api.model';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { PaginationStore, type PageRequest } from './pagination.store';

@Injectable()
class NumbersStore extends PaginationStore<{ id: number }> {
  private readonly api = inject(ApiClient);

  protected fetchResource({ search, offset }: PageRequest) {
    return this.api.get<TablePage<{ id: number }>>('demo', apiPath`/numbers/`, { search, offset });
  }
}

const table = (count: number, ...ids: number[]) => ({ count, results: ids.map((id) => ({ id })) });

function openList() {
  const bed = setUpStore(NumbersStore);
  const store = TestBed.inject(NumbersStore);
  store.initialise({ page: 1, limit: 2 });
  bed.answer('offset=0', table(5, 1, 2));
  return { ...bed, store, ids: () => store.rows().map(({ id }) => id) };
}

describe('PaginationStore', () => {
  afterEach(() => vi.useRealTimers());

  it('neither skips nor repeats a row when rows come and go between pages', () => {
    const { store, answer, ids } = openList();
    store.nextPage();
    store.removeItem(({ id }) => id === 1);
    answer('offset=1', table(4, 3, 4));

    store.addItem({ id: 9 });
    expect(store.hasReachedEnd()).toBe(false);
    store.nextPage();
    // Meanwhile the server has put one more on top, unannounced.
    answer('offset=3', table(6, 3, 4, 5));

    expect(ids()).toEqual([9, 2, 3, 4, 5]);
    expect(store.hasReachedEnd()).toBe(true);
  });

  it('goes on from the top when more rows have gone than were fetched', () => {
    const { store, answer, ids } = openList();
    store.addItem({ id: 9 });
    store.removeItem(() => true);
    expect(store.hasReachedEnd()).toBe(false);
    store.nextPage();
    answer('offset=0', table(3, 3, 4));
    expect(ids()).toEqual([3, 4]);
  });

  it('asks again for a first page that was on its way when a row arrived', () => {
    const { store, request, answer, ids } = openList();
    store.refreshQuery();
    request('offset=0');
    store.addItem({ id: 9 });
    answer('offset=0', table(6, 9, 1));
    expect(ids()).toEqual([9, 1]);
  });

  it('fetches one page at a time, and asks again for one that failed', () => {
    const { store, answer, refuse, toasts, ids } = openList();
    store.nextPage();
    store.nextPage();
    refuse('offset=2');
    expect([ids(), store.isLoading(), store.status()]).toEqual([[1, 2], false, 'loaded']);
    expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);

    store.nextPage();
    answer('offset=2', table(5, 3, 4));
    expect(ids()).toEqual([1, 2, 3, 4]);
  });

  it('searches once typing has paused, and never appends a failed search to the old rows', () => {
    vi.useFakeTimers();
    const { store, answer, refuse, requests, ids } = openList();
    const search = store.createAndListenToSearch();
    store.nextPage();
    search.setValue('se');
    search.setValue('seven');
    vi.advanceTimersByTime(300);
    expect(requests('offset=2')).toEqual([]);
    refuse('search=se');

    store.nextPage();
    answer('search=seven&offset=0', table(1, 7));
    expect(ids()).toEqual([7]);
  });

  it('can be initialised again, and has failed only while it holds nothing', () => {
    const { store, answer, refuse } = openList();
    store.initialise({ page: 1 });
    refuse('offset=0');
    expect([store.rows(), store.status()]).toEqual([[], 'failed']);

    store.refreshQuery();
    answer('offset=0', table(0));
    expect([store.status(), store.hasReachedEnd()]).toEqual(['loaded', true]);
  });
});
