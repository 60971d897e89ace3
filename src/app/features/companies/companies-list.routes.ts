import type { Routes } from '@angular/router';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { CompaniesListEffects } from './data/companies-list.effects';
import { companiesFeature } from './data/companies.reducer';
import { CompaniesListPageComponent } from './pages/companies-list-page/companies-list-page.component';
import { CompanyGroupListPageComponent } from './pages/company-group-list-page.component';

export const COMPANIES_LIST_ROUTES: Routes = [
  {
    path: '',
    providers: [provideState(companiesFeature), provideEffects(CompaniesListEffects)],
    children: [
      { path: '', pathMatch: 'full', redirectTo: 'list' },
      { path: 'list', component: CompaniesListPageComponent },
      { path: 'group/:companyGroupId', component: CompanyGroupListPageComponent },
    ],
  },
];
