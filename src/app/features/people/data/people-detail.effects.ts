import { inject, Injectable } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { readLatest } from '@core/data/loading/read-latest';
import { openCardExchangeModal } from '@core/people/contact.actions';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { filterNotNull } from '@core/util/streams/filter-not-null';
import { goToSession } from '@features/agenda/data/agenda-navigation';
import { DocumentsService } from '@features/media/documents/data/documents.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, forkJoin, map, switchMap, take, tap } from 'rxjs';
import { buildDisplayedCustomFields } from './displayed-custom-fields';
import { PEOPLE_ANALYTICS_KEYS } from './people-analytics-keys';
import { PeopleApiService } from './people-api.service';
import { PeopleApiActions, PeopleDetailActions } from './people.actions';
import { PeopleSelectors } from './people.selectors';
import { PersonActionService } from './person-action.service';

@Injectable()
export class PeopleDetailEffects {
  private readonly actions$ = inject(Actions);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(PeopleApiService);
  private readonly documents = inject(DocumentsService);
  private readonly personActions = inject(PersonActionService);
  private readonly me = inject(Store).selectSignal(AuthenticationSelectors.selectAuthenticatedPerson);
  private readonly person = inject(Store).selectSignal(PeopleSelectors.selectPerson);

  /** If the person doesn't exist, the failure opens the not-found page. */
  readonly fetchDetail$ = createEffect(() =>
    readLatest({
      on: [PeopleDetailActions.enterPage],
      until: [PeopleDetailActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ personId }, appName) =>
        forkJoin([this.api.getExpandedPerson(appName, personId), this.api.getPeopleSessions(appName, personId)]).pipe(
          map(([person, sessions]) => {
            const customFields = buildDisplayedCustomFields(person.custom_values, this.me()?.id === personId);
            return PeopleApiActions.fetchDetailSuccess({ person, sessions, customFields });
          }),
        ),
      failure: PeopleApiActions.fetchDetailFailure,
      suppressErrorToast: true,
    }),
  );

  readonly pageView$ = createSideEffect([PeopleDetailActions.enterPage], ({ personId }) =>
    this.analytics.viewPage(PEOPLE_ANALYTICS_KEYS.peoplePage, personId),
  );

  /**
   * Loads the person's business card as soon as the user may see it. This depends on the user's own record, which may
   * load after the person's record.
   */
  readonly fetchBusinessCard$ = createEffect(() =>
    readLatest({
      on: [PeopleApiActions.fetchDetailSuccess],
      until: [PeopleDetailActions.enterPage, PeopleDetailActions.leavePage],
      read: ({ person }, appName) =>
        this.personActions.canUseBusinessCards(person).pipe(
          filter(Boolean),
          take(1),
          switchMap(() => this.api.getPersonPublicBusinessCard(appName, person.id)),
          map((businessCard) => PeopleApiActions.fetchDetailBusinessCardSuccess({ businessCard })),
        ),
      failure: PeopleApiActions.fetchDetailBusinessCardFailure,
      suppressErrorToast: true,
    }),
  );

  readonly exchangeBusinessCards$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PeopleDetailActions.openExchangeBusinessCardModal),
      map(() => this.person()?.id),
      filterNotNull(),
      map((personId) => openCardExchangeModal({ personId })),
    ),
  );

  readonly openSession$ = createEffect(() =>
    this.actions$.pipe(
      ofType(PeopleDetailActions.agendaItemClick),
      tap(({ sessionId }) => this.analytics.clickItem('agenda_list_item', sessionId)),
      map(({ moduleId, sessionId }) => goToSession(moduleId, sessionId)),
    ),
  );

  readonly openDocument$ = createSideEffect(
    [PeopleDetailActions.documentItemClick],
    ({ document }) => void this.documents.openDocument(document.id, document.link),
  );
}
