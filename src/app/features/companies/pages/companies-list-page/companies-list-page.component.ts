import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { BannerAdComponent } from '@features/content/banner-ad/ui/banner-ad.component';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { CompaniesFacadeService } from '../../data/companies-facade.service';
import { CompaniesListPageActions } from '../../data/companies.actions';
import type { CompaniesViewMode } from '../../data/company.model';
import { CompaniesListGroupsComponent } from '../../ui/companies-list-groups.component';
import { CompaniesListComponent } from '../../ui/companies-list.component';
import { CompaniesViewSelectComponent } from '../../ui/companies-view-select/companies-view-select.component';

const ROWS_UNDER_ONE_BANNER = 6;

@Component({
  selector: 'pv-companies-list-page',
  imports: [
    BannerAdComponent,
    CompaniesListComponent,
    CompaniesListGroupsComponent,
    CompaniesViewSelectComponent,
    ModuleListComponent,
  ],
  templateUrl: './companies-list-page.component.html',
})
export class CompaniesListPageComponent {
  private readonly companies = inject(CompaniesFacadeService);

  private readonly restoredView = keepPageState('view', () => this.view().viewMode);

  protected readonly moduleId = onModulePage({
    enter: (moduleId) => {
      this.companies.dispatch(CompaniesListPageActions.enterPage({ moduleId }));
      const viewMode = this.restoredView();
      if (viewMode) this.changeView(viewMode);
    },
    leave: () => this.companies.dispatch(CompaniesListPageActions.leavePage()),
  });
  protected readonly view = toSignal(this.companies.getListView(), { requireSync: true });

  /**
   * The number of rows in the selected view. `undefined` until the list has loaded, or if the server has set a view
   * that the app doesn't know.
   */
  protected readonly rowCount = computed(() => {
    const { viewMode, companies, companyGroups } = this.view();
    return viewMode && { companies: companies.length, groups: companyGroups.length }[viewMode];
  });
  protected readonly hasSecondBanner = computed(() => (this.rowCount() ?? 0) > ROWS_UNDER_ONE_BANNER);

  protected refresh(): void {
    this.companies.dispatch(CompaniesListPageActions.refreshPageData({ moduleId: this.moduleId() }));
  }

  protected search(searchTerm: string): void {
    this.companies.dispatch(CompaniesListPageActions.submitSearch({ searchTerm }));
  }

  protected changeView(viewMode: CompaniesViewMode): void {
    this.companies.dispatch(CompaniesListPageActions.viewMode({ viewMode }));
  }

  protected openCompany(companyId: number): void {
    this.companies.dispatch(CompaniesListPageActions.selectCompany({ companyId }));
  }

  protected openGroup(companyGroupUuid: string): void {
    this.companies.dispatch(
      CompaniesListPageActions.selectCompanyGroup({ moduleId: this.moduleId(), companyGroupUuid }),
    );
  }
}
