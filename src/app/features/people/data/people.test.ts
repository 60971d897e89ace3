import { TestBed } from '@angular/core/testing';
import type { CustomField, CustomValue } from '@core/api/models/custom-field.model';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import type { AppSettings } from '@core/app/app-settings.model';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { render } from '@testing/render';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it } from 'vitest';
import { providePeople } from '../people.providers';
import { CustomFieldsComponent } from '../ui/custom-fields/custom-fields.component';
import { buildDisplayedCustomFields } from './displayed-custom-fields';
import { PeopleApiService } from './people-api.service';

describe('people visibility', () => {
  it('is fetched for a user with access, and discarded when another event opens', () => {
    const { dispatch, respond, respondWithError, requests } = setUpStore(providePeople());
    const visibility = TestBed.inject(PEOPLE_VISIBILITY);
    const open = (appName: string, privacy: AppSettings['privacy'] = 'public') => {
      dispatch(AppCoreActions.initialiseApp({ appName }));
      dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings: { privacy } as AppSettings }));
      dispatch(AppCoreActions.initialiseAppSuccess());
    };

    open('demo');
    respond('/demo/peoplevisibility/', { first_name: true });
    open('demo');
    respondWithError('/demo/peoplevisibility/');
    expect(visibility()).toEqual({ first_name: true });

    open('demo');
    open('board', 'private');
    expect(requests('/peoplevisibility/')).toEqual([]);
    expect(visibility()).toBeUndefined();
  });
});

describe('PeopleApiService', () => {
  it('counts pages from 0 in the module table and from 1 in the uncached table, and encodes any search', () => {
    const { request } = setUpStore();
    const api = TestBed.inject(PeopleApiService);
    const query = (path: string) => new URL(request(path).request.urlWithParams, location.href).searchParams;

    api.getPaginatedPeople('demo', 4, 'C++ & 100% #1', 2, 40).subscribe();
    const table = query('/modules/4/people/peoples/table/');
    expect([table.get('search'), table.get('offset'), table.getAll('fields').length]).toEqual([
      'C++ & 100% #1',
      '80',
      9,
    ]);

    api.getUncachedPaginatedPeople('demo', { page: 2 }, { reps_for_company_id: 5 }).subscribe();
    expect(query('/uncached-table/').toString()).toBe('search=&offset=10&limit=10&reps_for_company_id=5');
  });
});

describe('buildDisplayedCustomFields', () => {
  const value = (key: string, display: string, order: number, group?: object) =>
    ({ value: key, custom_field: { key, display, order, group } }) as CustomValue<CustomField>;
  const travel = { id: 1, key: 'Travel', order: 2 };
  const values = [
    value('Hotel', 'person', 2, travel),
    value('Arrival', 'everyone', 1, { ...travel }),
    value('Score', 'hidden', 0, { id: 2, key: 'Internal', order: 3 }),
    value('Diet', 'person', 1),
    value('Topic', 'everyone', 2),
  ];

  it.each([
    [true, ['Diet', 'Topic', 'Travel: Arrival,Hotel', 'Internal: ']],
    [false, ['Topic', 'Travel: Arrival', 'Internal: ']],
  ])("returns the visible fields and groups in order (user's own profile: %s)", (isOwnProfile, expected) => {
    const outline = buildDisplayedCustomFields(values, isOwnProfile).map((entry) =>
      'childFields' in entry
        ? `${entry.key}: ${entry.childFields.map(({ key }) => key).join()}`
        : entry.childValue.value,
    );
    expect(outline).toEqual(expected);
  });

  it('returns entries for cards, in which a group also shows fields without a value', async () => {
    setUpStore();
    const field = (key: string, data_type: string, text: string, group?: object) => {
      const { custom_field } = value(key, 'everyone', 1, group);
      return { value: text, custom_field: { ...custom_field, data_type } } as CustomValue<CustomField>;
    };
    const values = [
      field('Diet', 'text', '<p></p>'),
      value('Score', 'hidden', 0, { id: 2, key: 'Internal', order: 3 }),
      field('Hotel', 'text', '', travel),
      field('Arrival', 'url', 'none', travel),
      field('Route', 'url', 'transit://route/4', travel),
    ];
    const cards = await render(CustomFieldsComponent, { customFields: buildDisplayedCustomFields(values, false) });
    expect(cards.text()).toBe('TravelHotel: Arrival: none Route: transit://route/4');
    expect([...cards.element.querySelectorAll('a')].map(({ href }) => href)).toEqual(['transit://route/4']);
  });
});
