import { inject } from '@angular/core';
import { ComponentStore } from '@ngrx/component-store';
import { debounceTime, defer, switchMap, takeUntil, tap, type Observable } from 'rxjs';
import type { TablePage } from '../api/api.model';
import { FailedReads } from '../loading/failed-reads.service';
import { statusOnFailure, statusOnRefresh, type LoadStatus } from '../loading/load-status';
import { ToastService } from '../notifications/toast.service';
import { SearchControl } from '../search/search-control';
import { SEARCH_PAUSE_MS } from '../search/search.service';

export interface PageQuery {
  /** Counted from 1. */
  page: number;
  limit?: number;
  search?: string;
}

/** A query as the server takes it. Send its `offset`: rows added or removed since page 1 are counted in. */
export type PageRequest<Query extends PageQuery = PageQuery> = Query & {
  limit: number;
  offset: number;
  search: string;
};

type Resource<Row> = Pick<TablePage<Row>, 'count' | 'results'>;

interface PaginationState<Row, Query> {
  query: Query;
  resource: Resource<Row>;
  /** Where the next page starts in the server's list. */
  offset: number;
  isLoading: boolean;
  lastFetchFailed: boolean;
  status: LoadStatus;
}

function initialState<Row, Query>(query: Query): PaginationState<Row, Query> {
  const resource = { count: 0, results: [] };
  return { query, resource, offset: 0, isLoading: false, lastFetchFailed: false, status: 'loading' };
}

/** A long list that a page loads bit by bit. A derived store supplies `fetchResource`, and the page provides it. */
export abstract class PaginationStore<Row extends object, Query extends PageQuery = PageQuery> extends ComponentStore<
  PaginationState<Row, Query>
> {
  protected readonly toastService = inject(ToastService);
  private readonly failedReads = inject(FailedReads);
  readonly query$ = this.select(({ query }) => query);
  readonly resource$ = this.select(({ resource }) => resource);
  readonly isLoading$ = this.select(({ isLoading }) => isLoading);
  readonly hasReachedEnd$ = this.select(({ offset, resource }) => offset >= resource.count);

  // The same for templates.
  readonly rows = this.selectSignal(({ resource }) => resource.results);
  readonly isLoading = this.selectSignal(({ isLoading }) => isLoading);
  readonly hasReachedEnd = this.selectSignal(({ offset, resource }) => offset >= resource.count);
  readonly status = this.selectSignal(({ status }) => status);

  private readonly fetchItems = this.effect<Query>((query$) =>
    query$.pipe(
      switchMap((query) => {
        this.patchState({ query, isLoading: true, lastFetchFailed: false });
        const { page, limit = 10, search = '' } = query;
        const answer$ = defer(() => {
          // It is below 0 once more rows have gone than were fetched, as some of them had come since.
          const offset = page > 1 ? Math.max(0, this.get().offset) : 0;
          return this.fetchResource({ ...query, limit, offset, search }).pipe(
            tap((answer) => this.updateResource(answer, offset, page > 1)),
          );
        });
        return this.failedReads.untilAnswered(answer$, (error) => this.onFailure(error));
      }),
    ),
  );

  constructor() {
    super(initialState({ page: 1 } as Query));
  }

  protected abstract fetchResource(request: PageRequest<Query>): Observable<Resource<Row>>;

  /** Starts afresh; it may be called again. */
  initialise(query: Query): void {
    this.setState(initialState(query));
    this.fetchItems(query);
  }

  /** Another search or filter is another list, so it starts from page 1. */
  patchQuery(change: Partial<Query>): void {
    this.submitQuery({ ...this.get().query, page: 1, ...change });
  }

  submitQuery(query: Query): void {
    if (this.get().status === 'failed') this.patchState({ status: 'loading' });
    this.fetchItems(query);
  }

  refreshQuery(): void {
    this.patchState(({ status }) => ({ status: statusOnRefresh(status) }));
    this.fetchItems({ ...this.get().query, page: 1 });
  }

  nextPage(): void {
    const { query, isLoading, lastFetchFailed } = this.get();
    if (!isLoading) this.fetchItems(lastFetchFailed ? query : { ...query, page: query.page + 1 });
  }

  addItem(row: Row): void {
    this.replaceRows([row, ...this.rows().filter((held) => this.idOf(held) !== this.idOf(row))]);
  }

  removeItem(isGone: (row: Row) => boolean): void {
    this.replaceRows(this.get().resource.results.filter((row) => !isGone(row)));
  }

  patchItem({ find, newItem }: { find: (row: Row) => boolean; newItem: Partial<Row> }): void {
    const { results } = this.get().resource;
    const index = results.findIndex(find);
    const row = results[index];
    if (row) this.replaceRows(results.with(index, { ...row, ...newItem }));
  }

  createAndListenToSearch(initialText = ''): SearchControl {
    const control = new SearchControl(initialText);
    control.valueChanges
      .pipe(debounceTime(SEARCH_PAUSE_MS), takeUntil(this.destroy$))
      .subscribe((search) => this.submitQuery({ ...this.get().query, page: 1, search }));
    return control;
  }

  /** Whether a toast tells of a failure: not for a part of a screen, or a list that nobody has asked for yet. */
  protected announcesFailures(): boolean {
    return true;
  }

  /** What tells rows apart, so that none is listed twice. */
  protected idOf(row: Row): unknown {
    return 'id' in row ? row.id : row;
  }

  private updateResource({ count, results }: Resource<Row>, offset: number, append: boolean): void {
    const held = append ? this.get().resource.results : [];
    const heldIds = new Set(held.map((row) => this.idOf(row)));
    this.patchState({
      resource: { count, results: [...held, ...results.filter((row) => !heldIds.has(this.idOf(row)))] },
      // An empty page is the end, whatever the count says.
      offset: results.length > 0 ? offset + results.length : count,
      isLoading: false,
      lastFetchFailed: false,
      status: 'loaded',
    });
  }

  private onFailure(error: unknown): void {
    this.patchState(({ status }) => ({ isLoading: false, lastFetchFailed: true, status: statusOnFailure(status) }));
    if (this.announcesFailures()) this.toastService.errorUnlessAnnounced(error);
  }

  private replaceRows(results: Row[]): void {
    const { query, resource, offset, isLoading } = this.get();
    // Only a row that has gone moves the next page. If one has come, that page at most brings a row that is held.
    const gone = Math.max(0, resource.results.length - results.length);
    this.patchState({ resource: { count: resource.count - gone, results }, offset: offset - gone });
    // A page that is on its way is asked for again: its offset no longer holds, or it would undo this change.
    if (isLoading && (gone > 0 || query.page === 1)) this.fetchItems(query);
  }
}
