import { inject, Injectable } from '@angular/core';
import { TranslatedLiveAnnouncerService } from '@core/app/i18n/translated-live-announcer.service';
import { readLatest } from '@core/data/loading/read-latest';
import { adjacentPage, readPageOrFirst } from '@core/data/paging/page-window';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, forkJoin, map, tap } from 'rxjs';
import { PEOPLE_ANALYTICS_KEYS } from './people-analytics-keys';
import { PeopleApiService } from './people-api.service';
import { PeopleApiActions, PeopleListActions } from './people.actions';
import { peopleFeature } from './people.reducer';

const PAGE_SIZE = 40;
const LIST_RESTARTS = [PeopleListActions.enterPage, PeopleListActions.submitSearch, PeopleListActions.refresh];

@Injectable()
export class PeopleListEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly announcer = inject(TranslatedLiveAnnouncerService);
  private readonly api = inject(PeopleApiService);
  private readonly list = inject(Store).selectSignal(peopleFeature.selectListState);

  readonly fetchFirstPage$ = createEffect(() =>
    readLatest({
      on: LIST_RESTARTS,
      until: [PeopleListActions.leavePage],
      read: ({ moduleId, ...action }, appName) =>
        forkJoin({
          module: this.api.getPeopleModule(appName, moduleId),
          opening: readPageOrFirst('first' in action ? (action.first ?? 0) : 0, (page) =>
            this.api.getPaginatedPeople(appName, moduleId, this.list().search, page, PAGE_SIZE),
          ),
        }).pipe(
          map(({ module, opening: { first, page } }) =>
            PeopleApiActions.fetchListSuccess({ module, paginatedResponse: page, first }),
          ),
        ),
      failure: PeopleApiActions.fetchListFailure,
    }),
  );

  readonly fetchFurtherPage$ = createEffect(() =>
    readLatest({
      on: [PeopleListActions.scrollTo],
      until: [...LIST_RESTARTS, PeopleListActions.leavePage],
      read: (_, appName) => {
        const { moduleId, search, window } = this.list();
        if (moduleId === null || !window.pending) return EMPTY;
        return this.api
          .getPaginatedPeople(appName, moduleId, search, adjacentPage(window, window.pending).page, PAGE_SIZE)
          .pipe(map((paginatedResponse) => PeopleApiActions.fetchPaginationSuccess({ paginatedResponse })));
      },
      failure: PeopleApiActions.fetchPaginationFailure,
    }),
  );

  readonly announceSearch$ = createSideEffect(
    [PeopleApiActions.fetchListSuccess],
    ({ paginatedResponse: { count } }) => {
      if (!this.list().search) return;
      this.announcer.announce('TAGS_SEARCH_COUNT', { translateParams: { count }, politeness: 'assertive' });
    },
  );

  readonly selectPerson$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PeopleListActions.selectPerson),
      tap(({ personId }) => this.analytics.clickItem(PEOPLE_ANALYTICS_KEYS.peopleListItem, personId)),
      map(({ personId }) => NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] })),
    ),
  );
}
