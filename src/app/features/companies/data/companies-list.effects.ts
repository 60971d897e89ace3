import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MODULE_ROUTE_PATHS, ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { forkJoin, map, tap } from 'rxjs';
import { CompaniesApiService } from './companies-api.service';
import { CompaniesApiActions, CompaniesListPageActions, CompanyGroupListPageActions } from './companies.actions';

/** Loads the companies of a module or of a group, and opens the company or group that the user taps. */
@Injectable()
export class CompaniesListEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(CompaniesApiService);

  readonly listPageData$ = createEffect(() =>
    readLatest({
      on: [CompaniesListPageActions.enterPage, CompaniesListPageActions.refreshPageData],
      until: [CompaniesListPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ moduleId }, appName) =>
        forkJoin({ ...this.listRequests(appName, moduleId), companyGroups: this.api.getCompanyGroups(appName) }).pipe(
          map(CompaniesApiActions.getCompaniesListPageDataSuccess),
        ),
      failure: CompaniesApiActions.getCompaniesListPageDataFailure,
    }),
  );

  readonly groupPageData$ = createEffect(() =>
    readLatest({
      on: [CompanyGroupListPageActions.enterPage, CompanyGroupListPageActions.refreshPageData],
      until: [CompanyGroupListPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ moduleId }, appName) =>
        forkJoin(this.listRequests(appName, moduleId)).pipe(
          map(CompaniesApiActions.getCompanyGroupListPageDataSuccess),
        ),
      failure: CompaniesApiActions.getCompanyGroupListPageDataFailure,
    }),
  );

  readonly selectCompanyGroup$ = createEffect(() =>
    this.actions$.pipe(
      ofType(CompaniesListPageActions.selectCompanyGroup),
      map(({ moduleId, companyGroupUuid }) =>
        NavigationActions.goToAppModule({
          urlSegments: [moduleId, MODULE_ROUTE_PATHS.companies, 'group', companyGroupUuid],
        }),
      ),
    ),
  );

  readonly selectCompany$ = createEffect(() =>
    this.actions$.pipe(
      ofType(CompaniesListPageActions.selectCompany, CompanyGroupListPageActions.selectCompany),
      tap(({ companyId }) => this.analytics.clickItem('companies_list_item', companyId)),
      map(({ companyId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.company, companyId] })),
    ),
  );

  private listRequests(appName: string, moduleId: number) {
    return {
      companies: this.api.getCompanies(appName),
      companiesModule: this.api.getCompaniesModule(appName, moduleId),
      companyFieldVisibility: this.api.getCompanyFieldVisibility(appName),
    };
  }
}
