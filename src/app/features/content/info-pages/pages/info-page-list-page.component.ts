import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { InfoPageFacadeService } from '../data/info-page-facade.service';
import { InfoPageListPageActions } from '../data/info-page.actions';
import { InfoPageListComponent } from '../ui/info-page-list.component';

@Component({
  selector: 'pv-info-page-list-page',
  imports: [InfoPageListComponent, ModuleListComponent],
  template: `
    <pv-module-list
      emptyMessage="INFOBOOTH_NO_RESULTS"
      [status]="view().status"
      [empty]="!view().infoPages.length"
      [keepRowsOnRefresh]="!!view().infoPages.length"
      (refresh)="pages.dispatch(actions.refreshPageData({ moduleId: moduleId() }))"
      (searched)="pages.dispatch(actions.submitSearch({ searchTerm: $event }))"
    >
      <pv-info-page-list
        [infoPages]="view().infoPages"
        (pageAction)="pages.dispatch(actions.selectInfoPage({ infoPage: $event }))"
      />
    </pv-module-list>
  `,
})
export class InfoPageListPageComponent {
  protected readonly pages = inject(InfoPageFacadeService);
  protected readonly actions = InfoPageListPageActions;
  protected readonly moduleId = onModulePage({
    enter: (moduleId) => this.pages.dispatch(this.actions.enterPage({ moduleId })),
    leave: () => this.pages.dispatch(this.actions.leavePage()),
  });
  protected readonly view = toSignal(this.pages.getListView(), { requireSync: true });
}
