import { inject, Injectable } from '@angular/core';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { readLatest } from '@core/data/loading/read-latest';
import { openCardExchangeModal, openChat } from '@core/people/contact.actions';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MEETING_BOOKING_QUERY_PARAMS, ROUTE_PATHS, USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { environment } from '@environments/environment';
import { LocationService } from '@features/maps/data/location.service';
import { DocumentsService } from '@features/media/documents/data/documents.service';
import { PEOPLE_ANALYTICS_KEYS } from '@features/people/data/people-analytics-keys';
import { PeopleApiService } from '@features/people/data/people-api.service';
import { PeopleDetailActions } from '@features/people/data/people.actions';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type ActionCreator } from '@ngrx/store';
import { forkJoin, map, tap } from 'rxjs';
import { CompaniesApiService } from './companies-api.service';
import { CompaniesApiActions, CompanyDetailPageActions } from './companies.actions';
import { CompaniesSelectors } from './companies.selectors';
import type { Company } from './company.model';

@Injectable()
export class CompanyDetailPageEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(CompaniesApiService);
  private readonly calls = inject(VideoCallService);
  private readonly company = inject(Store).selectSignal(CompaniesSelectors.selectCompany);
  private readonly documents = inject(DocumentsService);
  private readonly locations = inject(LocationService);
  private readonly peopleApi = inject(PeopleApiService);
  private readonly urlUtility = inject(UrlUtilityService);

  readonly initialisePageData$ = createEffect(() =>
    readLatest({
      on: [CompanyDetailPageActions.enterPage],
      until: [CompanyDetailPageActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ companyId }, appName) =>
        forkJoin({
          company: this.api.getCompany(appName, companyId),
          companyFieldVisibility: this.api.getCompanyFieldVisibility(appName),
        }).pipe(map(CompaniesApiActions.getCompanyDetailPageDataSuccess)),
      failure: CompaniesApiActions.getCompanyDetailPageDataFailure,
    }),
  );

  readonly sendPageAnalytics$ = createSideEffect([CompanyDetailPageActions.enterPage], ({ companyId }) =>
    this.analytics.viewPage('companies', companyId),
  );

  /**
   * Checks whether a meeting with a representative can be booked. Only the meeting button waits for the response. If
   * the request fails, that button is hidden.
   */
  readonly bookableRepresentatives$ = createEffect(() =>
    readLatest({
      on: [CompaniesApiActions.getCompanyDetailPageDataSuccess],
      until: [CompanyDetailPageActions.enterPage, CompanyDetailPageActions.leavePage],
      read: ({ company }, appName) =>
        this.peopleApi
          .getUncachedPaginatedPeople(appName, {}, { meeting_booking_allowed: true, reps_for_company_id: company.id })
          .pipe(
            map(({ results }) =>
              CompaniesApiActions.getBookableRepresentativesSuccess({ isBookable: results.length > 0 }),
            ),
          ),
      failure: CompaniesApiActions.getBookableRepresentativesFailure,
      suppressErrorToast: true,
    }),
  );

  readonly openAddress$ = createEffect(
    () =>
      this.fieldOn(CompanyDetailPageActions.openAddress, 'address').pipe(
        tap((address) => void this.urlUtility.open(`${environment.mapsSearchUrl}?q=${encodeURIComponent(address)}`)),
      ),
    { dispatch: false },
  );

  readonly mainRepresentativeChat$ = createEffect(() =>
    this.fieldOn(CompanyDetailPageActions.mainRepresentativeChat, 'main_representative').pipe(
      map((personId) => openChat({ personId })),
    ),
  );

  readonly scheduleMeeting$ = createEffect(() =>
    this.fieldOn(CompanyDetailPageActions.scheduleMeetingWithCompany, 'id').pipe(
      map((companyId) =>
        NavigationActions.goToAppUserPage({
          urlSegments: [USER_ROUTE_PATHS.meetings],
          extras: { queryParams: { [MEETING_BOOKING_QUERY_PARAMS.companyId]: companyId } },
        }),
      ),
    ),
  );

  readonly openExchangeBusinessCardModal$ = createEffect(() =>
    this.fieldOn(CompanyDetailPageActions.openExchangeBusinessCardModal, 'main_representative').pipe(
      map((personId) => openCardExchangeModal({ personId, isCompany: true })),
    ),
  );

  readonly viewRepresentative$ = createEffect(() =>
    this.actions$.pipe(
      ofType(CompanyDetailPageActions.viewRepresentative),
      tap(({ personId }) => this.analytics.clickItem(PEOPLE_ANALYTICS_KEYS.peopleListItem, personId)),
      map(({ personId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] })),
    ),
  );

  readonly messageRepresentative$ = createEffect(() =>
    this.actions$.pipe(
      ofType(CompanyDetailPageActions.messageRepresentative),
      map(({ personId }) => openChat({ personId })),
    ),
  );

  /** Opens the call's window immediately, because browsers allow a new window only while they handle the tap. */
  readonly callRepresentative$ = createEffect(() =>
    this.actions$.pipe(
      ofType(CompanyDetailPageActions.callRepresentative),
      tap(() => this.calls.openNewWindow()),
      map(({ person }) => PeopleDetailActions.openVideoChat({ person })),
    ),
  );

  readonly openDocument$ = createSideEffect(
    [CompanyDetailPageActions.openDocument],
    ({ documentId, documentLink }) => void this.documents.openDocument(documentId, documentLink),
  );

  readonly openLocation$ = createSideEffect([CompanyDetailPageActions.openLocation], ({ location }) =>
    this.locations.openLocation(location),
  );

  /** Emits a field of the open company each time that the action is dispatched. */
  private fieldOn<Field extends keyof Company>(action: ActionCreator, field: Field) {
    return this.actions$.pipe(
      ofType(action),
      map(() => this.company()?.[field]),
      filterNotNull(),
    );
  }
}
