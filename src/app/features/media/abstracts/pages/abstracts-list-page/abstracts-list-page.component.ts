import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import { MasonryDirective } from '@shared/masonry/masonry.directive';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { exhaustMap, Subject } from 'rxjs';
import { AbstractsLayoutEnum, type AbstractsLayout } from '../../data/abstract.model';
import { AbstractsFacadeService } from '../../data/abstracts-facade.service';
import { AbstractsPaginationStore } from '../../data/abstracts-pagination.store';
import { AbstractsActions } from '../../data/abstracts.actions';
import { AbstractListCardComponent } from '../../ui/abstract-list-card/abstract-list-card.component';

const LAYOUT_BUTTONS = [
  { layout: AbstractsLayoutEnum.Grid, icon: 'grid_view', label: 'ABSTRACTS_LIST_GRID_LAYOUT_ARIA_LABEL' },
  { layout: AbstractsLayoutEnum.List, icon: 'view_agenda', label: 'ABSTRACTS_LIST_LIST_LAYOUT_ARIA_LABEL' },
  { layout: AbstractsLayoutEnum.Masonry, icon: 'dashboard', label: 'ABSTRACTS_LIST_MASONRY_LAYOUT_ARIA_LABEL' },
];

@Component({
  selector: 'pv-abstracts-list',
  imports: [
    AbstractListCardComponent,
    LoadingSpinnerComponent,
    MasonryDirective,
    ModuleListComponent,
    NgTemplateOutlet,
    ScrollLoaderComponent,
    TranslatePipe,
  ],
  providers: [AbstractsPaginationStore],
  templateUrl: './abstracts-list-page.component.html',
  styleUrl: './abstracts-list-page.component.scss',
})
export class AbstractsListPageComponent {
  private readonly abstracts = inject(AbstractsFacadeService);
  private readonly overlays = inject(OverlayService);

  protected readonly layouts = AbstractsLayoutEnum;
  protected readonly layoutButtons = LAYOUT_BUTTONS;
  protected readonly submissions = inject(AbstractsPaginationStore);
  protected readonly module = toSignal(this.abstracts.getModule(), { requireSync: true });
  protected readonly list = toSignal(this.abstracts.getList(), { requireSync: true });
  protected readonly layout = computed(() => this.list().layout ?? AbstractsLayoutEnum.Grid);
  /** Whether the results for a new search or new tags are loading. Meanwhile, the previous results stay visible. */
  protected readonly isLoadingNewResults = computed(
    () => this.submissions.isLoading() && this.submissions.status() === 'loaded' && this.submissions.query().page === 1,
  );
  protected readonly filterTaps = new Subject<void>();

  constructor() {
    onModulePage({
      enter: (moduleId) => {
        this.abstracts.dispatch(AbstractsActions.getModule({ moduleId }));
        this.abstracts.dispatch(AbstractsActions.getFilters({ moduleId }));
        this.submissions.open(moduleId, this.list().appliedFilters);
      },
    });

    this.filterTaps
      .pipe(
        exhaustMap(() => this.openFilterDialog()),
        filterNotNull(),
        takeUntilDestroyed(),
      )
      .subscribe((filters) => {
        this.abstracts.dispatch(AbstractsActions.applyFilters({ filters }));
        this.submissions.filterByTags(filters);
      });
  }

  protected changeLayout(layout: AbstractsLayout): void {
    this.abstracts.dispatch(AbstractsActions.changeLayout({ layout }));
  }

  private openFilterDialog() {
    return this.overlays.openModal({
      component: () =>
        import('../../ui/abstract-filter-dialog/abstract-filter-dialog.component').then(
          (m) => m.AbstractFilterDialogComponent,
        ),
      inputs: { filters: this.list().filters, selected: this.list().appliedFilters },
      label: 'ABSTRACTS_FILTER_DIALOG_LABEL',
      cssClass: 'pv-modal-fit',
    });
  }
}
