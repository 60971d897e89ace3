import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { QandaFacadeService } from '../data/qanda-facade.service';
import { QandaListPageActions } from '../data/qanda.actions';
import { QandaListComponent } from '../ui/qanda-list.component';

@Component({
  selector: 'pv-qanda-list-page',
  imports: [ModuleListComponent, QandaListComponent],
  template: `
    <pv-module-list
      emptyMessage="QANDA_NO_RESULTS"
      [status]="view().status"
      [empty]="!view().qandas.length"
      (refresh)="refresh()"
      (searched)="search($event)"
    >
      <pv-qanda-list [qandas]="view().qandas" (selectQanda)="open($event)" />
    </pv-module-list>
  `,
})
export class QandaListPageComponent {
  private readonly facade = inject(QandaFacadeService);
  private readonly moduleId = onModulePage({
    enter: (qandaModuleId) => this.facade.dispatch(QandaListPageActions.enterPage({ qandaModuleId })),
    leave: () => this.facade.dispatch(QandaListPageActions.leavePage()),
  });

  protected readonly view = toSignal(this.facade.getListView(), { requireSync: true });

  protected refresh(): void {
    this.facade.dispatch(QandaListPageActions.refreshPageData({ qandaModuleId: this.moduleId() }));
  }

  protected search(searchTerm: string): void {
    this.facade.dispatch(QandaListPageActions.submitSearch({ searchTerm }));
  }

  protected open(qandaId: number): void {
    this.facade.dispatch(QandaListPageActions.selectQanda({ qandaId }));
  }
}
