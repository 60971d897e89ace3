import { booleanAttribute, Component, computed, inject, input, output, viewChild } from '@angular/core';
import { outputFromObservable } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import type { LoadStatus } from '@core/data/loading/load-status';
import { SearchControl } from '@core/data/search/search-control';
import { SearchService } from '@core/data/search/search.service';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { IonContent } from '@ionic/angular/ion-content';
import { filter, switchMap, tap } from 'rxjs';
import { LoadStateComponent } from '../page/load-state.component';
import { PageComponent } from '../page/page.component';
import { RefresherComponent } from '../page/refresher.component';
import { SearchBarComponent } from '../search-bar/search-bar.component';

/**
 * A complete list page except for its rows: search bar, pull to refresh, and the loading, failed and empty states.
 * Content marked `listTools` appears next to the search field, and `listHeader` above the rows in every state.
 */
@Component({
  selector: 'pv-module-list',
  imports: [IonContent, LoadStateComponent, PageComponent, RefresherComponent, SearchBarComponent],
  templateUrl: './module-list.component.html',
  styleUrl: './module-list.component.scss',
})
export class ModuleListComponent {
  private readonly searchService = inject(SearchService);
  private readonly content = viewChild(IonContent);
  protected readonly searchControl = new SearchControl();
  private readonly restoredSearch = keepPageState('search', () => this.searchControl.value);

  readonly status = input.required<LoadStatus>();
  readonly empty = input(false);
  readonly emptyTitle = input<string>();
  readonly emptyMessage = input<string>();
  /** Makes the page's column wider, for a grid instead of rows. */
  readonly wide = input(false, { transform: booleanAttribute });
  /** Keeps the rows visible during a refresh. */
  readonly keepRowsOnRefresh = input(false, { transform: booleanAttribute });

  readonly refresh = output();
  /**
   * The trimmed search text, debounced. When the route changes to another module, the field is cleared without an
   * emission. But after the browser's Back or Forward, the page's earlier search text is restored and emitted.
   */
  readonly searched = outputFromObservable(
    inject(ActivatedRoute).params.pipe(
      switchMap(() => {
        this.searchControl.setValue(this.restoredSearch() ?? '');
        return this.searchService
          .getSearchObservable(this.searchControl)
          .pipe(filter((text, index) => !!text || index > 0));
      }),
      tap(() => void this.content()?.scrollToTop()),
    ),
  );

  protected readonly refreshing = computed(() => this.status() === 'refreshing');
}
