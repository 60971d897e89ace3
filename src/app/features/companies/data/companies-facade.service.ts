import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { CompaniesSelectors } from './companies.selectors';

@Service()
export class CompaniesFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(CompaniesSelectors.selectListView);
  }

  getGroupListView() {
    return this.store.select(CompaniesSelectors.selectGroupListView);
  }

  getDetailStatus() {
    return this.store.select(CompaniesSelectors.selectDetailStatus);
  }

  getDetailCompany() {
    return this.store.select(CompaniesSelectors.selectCompany);
  }

  getDetail() {
    return this.store.select(CompaniesSelectors.selectDetail);
  }

  getDetailActionButtons() {
    return this.store.select(CompaniesSelectors.selectActionButtons);
  }
}
