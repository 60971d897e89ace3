import { Component, computed, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ScrollPosition } from '@core/data/paging/page-window';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { BannerAdComponent } from '@features/content/banner-ad/ui/banner-ad.component';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { PageWindowComponent } from '@shared/scrolling/page-window.component';
import { debounceTime, merge, take } from 'rxjs';
import { PeopleFacadeService } from '../../data/people-facade.service';
import { PeopleListActions } from '../../data/people.actions';
import { PeopleListComponent } from '../../ui/people-list.component';

const RESIZE_DEBOUNCE_MS = 200;

@Component({
  selector: 'pv-people',
  imports: [BannerAdComponent, ModuleListComponent, PageWindowComponent, PeopleListComponent],
  templateUrl: './people-list-page.component.html',
})
export class PeopleListPageComponent {
  private readonly people = inject(PeopleFacadeService);
  private readonly isWide$ = inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.Large}px)`);
  private readonly isWide = toSignal(
    merge(this.isWide$.pipe(take(1)), this.isWide$.pipe(debounceTime(RESIZE_DEBOUNCE_MS))),
    { requireSync: true },
  );

  private readonly pageWindow = viewChild(PageWindowComponent);
  private readonly restoredPage = keepPageState('page', () => this.pageWindow()?.visiblePageNumber());

  protected readonly moduleId = onModulePage({
    enter: (moduleId) => this.people.dispatch(PeopleListActions.enterPage({ moduleId, first: this.restoredPage() })),
    leave: () => this.people.dispatch(PeopleListActions.leavePage()),
  });

  protected readonly view = toSignal(this.people.getListView(), { requireSync: true });
  protected readonly showsGrid = computed(() => this.isWide() && !!this.view().module?.show_grid_view);

  protected refresh(): void {
    this.people.dispatch(PeopleListActions.refresh({ moduleId: this.moduleId() }));
  }

  protected search(searchTerm: string): void {
    const first = this.restoredPage();
    this.people.dispatch(PeopleListActions.submitSearch({ searchTerm, moduleId: this.moduleId(), first }));
  }

  protected scrollTo(position: ScrollPosition): void {
    this.people.dispatch(PeopleListActions.scrollTo({ position }));
  }

  protected open(personId: number): void {
    this.people.dispatch(PeopleListActions.selectPerson({ personId }));
  }
}
