import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { parseId } from '@core/api/http/api-path';
import { BannerAdComponent } from '@features/content/banner-ad/ui/banner-ad.component';
import { ModuleListComponent } from '@shared/module-list/module-list.component';
import { onPage } from '@shared/page-hooks/on-detail-page';
import { CompaniesFacadeService } from '../data/companies-facade.service';
import { CompanyGroupListPageActions } from '../data/companies.actions';
import { CompaniesListComponent } from '../ui/companies-list.component';

@Component({
  selector: 'pv-company-group-list-page',
  imports: [BannerAdComponent, CompaniesListComponent, ModuleListComponent],
  template: `
    <pv-module-list [status]="view().status" (refresh)="refresh()" (searched)="search($event)">
      <pv-banner-ad listHeader [moduleId]="route().moduleId" />
      <pv-companies-list
        [companies]="view().companies"
        [companyFieldVisibility]="view().fieldVisibility"
        (companyClick)="open($event.id)"
      />
    </pv-module-list>
  `,
})
export class CompanyGroupListPageComponent {
  private readonly companies = inject(CompaniesFacadeService);

  protected readonly route = onPage(
    (params) => ({
      moduleId: parseId(params.get('moduleId')) ?? NaN,
      companyGroupId: params.get('companyGroupId') ?? '',
    }),
    {
      enter: (route) => this.companies.dispatch(CompanyGroupListPageActions.enterPage(route)),
      leave: () => this.companies.dispatch(CompanyGroupListPageActions.leavePage()),
    },
  );
  protected readonly view = toSignal(this.companies.getGroupListView(), { requireSync: true });

  protected refresh(): void {
    this.companies.dispatch(CompanyGroupListPageActions.refreshPageData({ moduleId: this.route().moduleId }));
  }

  protected search(searchTerm: string): void {
    this.companies.dispatch(CompanyGroupListPageActions.submitSearch({ searchTerm }));
  }

  protected open(companyId: number): void {
    this.companies.dispatch(CompanyGroupListPageActions.selectCompany({ companyId }));
  }
}
