import { computed, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { TablePage } from '@core/api/http/api.model';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { debounceTime, defer, Subject, switchMap, tap, type Observable } from 'rxjs';
import { statusOnFailure, statusOnRefresh, type LoadStatus } from '../loading/load-status';
import { SearchControl } from '../search/search-control';
import { SEARCH_DEBOUNCE_MS } from '../search/search.service';

export interface PageQuery {
  /** Counted from 1. */
  page: number;
  limit?: number;
  search?: string;
}

/** The query for a request. Send `offset` instead of `page`, because only `offset` accounts for removed rows. */
export type PageRequest<Query extends PageQuery = PageQuery> = Query & {
  limit: number;
  offset: number;
  search: string;
};

type Resource<Row> = Pick<TablePage<Row>, 'count' | 'results'>;

/**
 * A long list that loads page by page. Subclasses implement `fetchResource`. The component that shows the list provides
 * the store.
 */
export abstract class PaginationStore<Row extends object, Query extends PageQuery = PageQuery> {
  private readonly destroyRef = inject(DestroyRef);
  private readonly readRetry = inject(ReadRetryService);
  private readonly toastService = inject(ToastService);
  private readonly state = signal(this.emptyList({ page: 1 } as Query));
  protected readonly requestedQueries = new Subject<Query>();

  readonly query = computed(() => this.state().query);
  readonly rows = computed(() => this.state().rows);
  readonly isLoading = computed(() => this.state().isLoading);
  readonly hasReachedEnd = computed(() => this.state().offset >= this.state().count);
  readonly status = computed(() => this.state().status);

  constructor() {
    this.requestedQueries
      .pipe(
        switchMap((query) => this.fetchPage(query)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  protected abstract fetchResource(request: PageRequest<Query>): Observable<Resource<Row>>;

  /** Empties the list and loads its first page. */
  initialise(query: Query): void {
    this.state.set(this.emptyList(query));
    this.requestedQueries.next(query);
  }

  /** Changes the search or filter, and loads the new list from page 1. */
  patchQuery(change: Partial<Query>): void {
    if (this.status() === 'failed') this.patchState({ status: 'loading' });
    this.requestedQueries.next({ ...this.query(), page: 1, ...change });
  }

  refreshQuery(): void {
    this.patchState({ status: statusOnRefresh(this.status()) });
    this.requestedQueries.next({ ...this.query(), page: 1 });
  }

  nextPage(): void {
    const { query, isLoading, lastFetchFailed } = this.state();
    if (!isLoading) this.requestedQueries.next(lastFetchFailed ? query : { ...query, page: query.page + 1 });
  }

  addItem(row: Row): void {
    this.replaceRows([row, ...this.rows().filter((other) => this.idOf(other) !== this.idOf(row))]);
  }

  removeItem(isRemoved: (row: Row) => boolean): void {
    this.replaceRows(this.rows().filter((row) => !isRemoved(row)));
  }

  patchItem({ find, newItem }: { find: (row: Row) => boolean; newItem: Partial<Row> }): void {
    const index = this.rows().findIndex(find);
    const row = this.rows()[index];
    if (row) this.replaceRows(this.rows().with(index, { ...row, ...newItem }));
  }

  createAndListenToSearch(initialText = ''): SearchControl {
    const control = new SearchControl(initialText);
    control.valueChanges
      .pipe(debounceTime(SEARCH_DEBOUNCE_MS), takeUntilDestroyed(this.destroyRef))
      .subscribe((search) => this.patchQuery({ search } as Partial<Query>));
    return control;
  }

  /**
   * Whether a failure shows an error toast. Return `false` for a list that is only part of a page, or that the user
   * hasn't requested.
   */
  protected showsErrorToast(): boolean {
    return true;
  }

  /** Identifies a row, so that no row is listed twice. */
  protected idOf(row: Row): unknown {
    return 'id' in row ? row.id : row;
  }

  private emptyList(query: Query) {
    const rows = [] as Row[];
    const status = 'loading' as LoadStatus;
    return { query, rows, count: 0, offset: 0, isLoading: false, lastFetchFailed: false, status };
  }

  private patchState(change: Partial<ReturnType<typeof this.state>>): void {
    this.state.update((state) => ({ ...state, ...change }));
  }

  private fetchPage(query: Query): Observable<unknown> {
    this.patchState({ query, isLoading: true, lastFetchFailed: false });
    const { page, limit = 10, search = '' } = query;
    const response$ = defer(() => {
      // Removing a row decrements the stored offset, but adding a row doesn't increment it. So if added rows are
      // removed again, the offset may become negative.
      const offset = page > 1 ? Math.max(0, this.state().offset) : 0;
      return this.fetchResource({ ...query, limit, offset, search }).pipe(
        tap((response) => this.updateResource(response, offset, page > 1)),
      );
    });
    return this.readRetry.retryUntilSuccess(response$, (error) => this.onFailure(error));
  }

  private updateResource({ count, results }: Resource<Row>, offset: number, append: boolean): void {
    const currentRows = append ? this.rows() : [];
    const currentIds = new Set(currentRows.map((row) => this.idOf(row)));
    this.patchState({
      rows: [...currentRows, ...results.filter((row) => !currentIds.has(this.idOf(row)))],
      count,
      // An empty page means that the list has ended, whatever `count` says.
      offset: results.length > 0 ? offset + results.length : count,
      isLoading: false,
      lastFetchFailed: false,
      status: 'loaded',
    });
  }

  private onFailure(error: unknown): void {
    this.patchState({ isLoading: false, lastFetchFailed: true, status: statusOnFailure(this.status()) });
    if (this.showsErrorToast()) this.toastService.errorUnlessShown(error);
  }

  private replaceRows(rows: Row[]): void {
    const { query, rows: currentRows, count, offset, isLoading } = this.state();
    // Decrements the offset for each removed row, because the next page would otherwise skip rows. Added rows don't
    // change it: the next page then only repeats rows, and `updateResource` drops duplicates.
    const removedCount = Math.max(0, currentRows.length - rows.length);
    this.patchState({ rows, count: count - removedCount, offset: offset - removedCount });
    // Reloads a pending page, because its offset has become wrong, or its response would undo this change.
    if (isLoading && (removedCount > 0 || query.page === 1)) this.requestedQueries.next(query);
  }
}
