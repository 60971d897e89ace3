import type { Routes } from '@angular/router';
import { provideTitleSelector } from '@core/app/title/title-selectors';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { companiesFeature } from './data/companies.reducer';
import { CompaniesSelectors } from './data/companies.selectors';
import { CompanyDetailPageEffects } from './data/company-detail-page.effects';
import { CompanyDetailPageComponent } from './pages/company-detail-page/company-detail-page.component';

export const COMPANY_ROUTES: Routes = [
  {
    path: ':company',
    component: CompanyDetailPageComponent,
    providers: [
      provideState(companiesFeature),
      provideEffects(CompanyDetailPageEffects),
      provideTitleSelector('companyDetail', CompaniesSelectors.selectTitle),
    ],
  },
];
