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
  bed.respond('offset=0', table(5, 1, 2));
  return { ...bed, store, ids: () => store.rows().map(({ id }) => id) };
}

describe('PaginationStore', () => {
  afterEach(() => vi.useRealTimers());

  it('neither skips nor repeats rows if rows are added or removed between two pages', () => {
    const { store, respond, ids } = openList();
    store.nextPage();
    store.removeItem(({ id }) => id === 1);
    respond('offset=1', table(4, 3, 4));

    store.addItem({ id: 9 });
    expect(store.hasReachedEnd()).toBe(false);
    store.nextPage();
    // Another row was added on top without a realtime message, so this page begins with rows that are already loaded.
    respond('offset=3', table(6, 3, 4, 5));

    expect(ids()).toEqual([9, 2, 3, 4, 5]);
    expect(store.hasReachedEnd()).toBe(true);
  });

  it('continues from the top if more rows were removed than fetched', () => {
    const { store, respond, ids } = openList();
    store.addItem({ id: 9 });
    store.removeItem(() => true);
    expect(store.hasReachedEnd()).toBe(false);
    store.nextPage();
    respond('offset=0', table(3, 3, 4));
    expect(ids()).toEqual([3, 4]);
  });

  it('refetches a pending first page if a row is added meanwhile', () => {
    const { store, request, respond, ids } = openList();
    store.refreshQuery();
    request('offset=0');
    store.addItem({ id: 9 });
    respond('offset=0', table(6, 9, 1));
    expect(ids()).toEqual([9, 1]);
  });

  it('fetches one page at a time, and retries a failed page', () => {
    const { store, respond, respondWithError, toasts, ids } = openList();
    store.nextPage();
    store.nextPage();
    respondWithError('offset=2');
    expect([ids(), store.isLoading(), store.status()]).toEqual([[1, 2], false, 'loaded']);
    expect(toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);

    store.nextPage();
    respond('offset=2', table(5, 3, 4));
    expect(ids()).toEqual([1, 2, 3, 4]);
  });

  it('searches after a pause in typing, and never adds the results to the old rows, even after a failure', () => {
    vi.useFakeTimers();
    const { store, respond, respondWithError, requests, ids } = openList();
    const search = store.createAndListenToSearch();
    store.nextPage();
    search.setValue('se');
    search.setValue('seven');
    vi.advanceTimersByTime(300);
    expect(requests('offset=2')).toEqual([]);
    respondWithError('search=se');

    store.nextPage();
    respond('search=seven&offset=0', table(1, 7));
    expect(ids()).toEqual([7]);
  });

  it('shows a failure if the first page of a new query fails, until a refresh succeeds', () => {
    const { store, respond, respondWithError } = openList();
    store.initialise({ page: 1 });
    respondWithError('offset=0');
    expect([store.rows(), store.status()]).toEqual([[], 'failed']);

    store.refreshQuery();
    respond('offset=0', table(0));
    expect([store.status(), store.hasReachedEnd()]).toEqual(['loaded', true]);
  });
});
