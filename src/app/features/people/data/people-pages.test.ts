import { TestBed } from '@angular/core/testing';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { globalSettingsFeature } from '@core/app/global-settings/global-settings.reducer';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it } from 'vitest';
import { PeopleDetailEffects } from './people-detail.effects';
import { PeopleListEffects } from './people-list.effects';
import { PeopleDetailActions, PeopleListActions } from './people.actions';
import { peopleFeature } from './people.reducer';
import { PeopleSelectors } from './people.selectors';

describe('the people list', () => {
  const page = (...ids: number[]) => ({ next: 'more', results: ids.map((id) => ({ id })) });
  const scrollDown = PeopleListActions.scrollTo({ position: 'bottom' });

  function openList() {
    const bed = setUpStore(provideState(peopleFeature), provideEffects(PeopleListEffects));
    bed.dispatch(PeopleListActions.enterPage({ moduleId: 4 }));
    bed.respond('offset=0', page(1));
    bed.respond('/modules/4/people/', { id: 4 });
    const view = () => bed.read(PeopleSelectors.selectListView);
    return { ...bed, view, ids: () => view().people.map(({ id }) => id) };
  }

  it('retries a failed page, and keeps its rows after a failed refresh', () => {
    const { dispatch, respond, respondWithError, view, ids, toasts } = openList();
    dispatch(scrollDown);
    respondWithError('offset=40');
    TestBed.inject(ReadRetryService).tryAgain();
    respond('offset=40', page(2));

    dispatch(PeopleListActions.refresh({ moduleId: 4 }));
    respondWithError('offset=0');
    expect([view().status, ids()]).toEqual(['loaded', [1, 2]]);
    expect(toasts()).toContain('TOAST_WARN_MESSAGE_DEFAULT');
  });

  it.each([
    PeopleListActions.submitSearch({ moduleId: 4, searchTerm: 'maya' }),
    PeopleListActions.refresh({ moduleId: 4 }),
    PeopleListActions.enterPage({ moduleId: 3 }),
    PeopleListActions.leavePage(),
  ])('cancels a pending page on $type, and loads no other page before the first', (action) => {
    const { dispatch, requests, view } = openList();
    dispatch(scrollDown);
    dispatch(action);
    dispatch(scrollDown);
    expect([requests('offset=40'), view().window.pending]).toEqual([[], undefined]);
  });
});

describe('the person page', () => {
  const CARDS = { business_cards_enabled: true, can_exchange_business_cards: true };

  function openPerson(fields: object = {}, sessions: object = {}) {
    const bed = setUpStore(
      provideState(peopleFeature),
      provideState(globalSettingsFeature),
      provideEffects(PeopleDetailEffects),
    );
    const authenticatedPerson = { id: 1, ...CARDS } as AuthenticatedPerson;
    bed.dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
    bed.dispatch(PeopleDetailActions.enterPage({ personId: 2 }));
    bed.respond('/peoples/2/?expand', { id: 2, custom_values: [], ...CARDS, ...fields });
    bed.respond('/peoples/2/sessions/', { sessions: [], session_participation: [], ...sessions });
    return bed;
  }

  it("cancels its requests when another person's page opens, and when it closes", () => {
    const { dispatch, request, requests, read } = openPerson();
    const card = request('/peoples/2/business-card-public/');
    dispatch(PeopleDetailActions.enterPage({ personId: 3 }));
    expect([card.cancelled, read(PeopleSelectors.selectPerson)]).toEqual([true, undefined]);

    dispatch(PeopleDetailActions.leavePage());
    expect(requests('/peoples/3/')).toEqual([]);
  });

  it('shows the person without sessions if the server rejects that request', () => {
    const { dispatch, respond, respondWithError, read } = openPerson();
    dispatch(PeopleDetailActions.enterPage({ personId: 3 }));
    respond('/peoples/3/?expand', { id: 3, custom_values: [] });
    respondWithError('/peoples/3/sessions/', 404);
    expect([read(PeopleSelectors.selectPerson)?.id, read(PeopleSelectors.selectSessions)]).toEqual([3, []]);
  });

  it('groups sessions by agenda, filters documents by language, and requests no card that is not allowed', () => {
    const session = (id: number, module_id: number) => ({ id, module_id, agenda_name: `Agenda ${module_id}` });
    const { read, requests } = openPerson(
      {
        business_cards_enabled: false,
        documents: [[], ['de'], ['de', 'en']].map((available_languages, id) => ({ id, available_languages })),
      },
      {
        sessions: [session(1, 9), session(2, 5)],
        session_participation: [{ session: session(3, 9) }, { session: session(1, 9) }],
      },
    );

    const agendas = read(PeopleSelectors.selectSessions);
    expect(
      agendas.map(({ module, sessions }) => `${module.name}: ${sessions.map(({ slim }) => slim.id).join()}`),
    ).toEqual(['Agenda 9: 1,3', 'Agenda 5: 2']);
    expect(read(PeopleSelectors.selectDocuments('en')).map(({ id }) => id)).toEqual([0, 2]);
    expect(requests('/business-card-public/')).toEqual([]);
  });
});
