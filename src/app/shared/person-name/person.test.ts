import { signal } from '@angular/core';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import type { PeopleVisibility } from '@core/people/people-visibility.model';
import { PEOPLE_VISIBILITY } from '@core/people/people-visibility.token';
import { render } from '@testing/render';
import { setUpStore } from '@testing/store-test-bed';
import { describe, expect, it } from 'vitest';
import { PersonIconComponent } from '../person-icon/person-icon.component';
import { PersonNameComponent } from './person-name.component';

const person = { title: 'Dr', first_name: 'ada', last_name: 'de Vries', pronouns: 'she/her', app_picture: 'data:,' };
const all = { title: true, first_name: true, last_name: true, pronouns: true, picture: true };

describe('a person', () => {
  it.each<[PeopleVisibility | undefined, string, string]>([
    [all, '', 'Dr ada de Vries (she/her)'],
    [all, 'title pronouns first_name', 'ada de Vries'],
    [{ first_name: true }, '', 'ada'],
    [undefined, '', ''],
  ])('with the visibility rules %j, excluding "%s", is shown as "%s"', async (visibility, excludes, name) => {
    setUpStore({ provide: PEOPLE_VISIBILITY, useValue: signal(visibility) });
    expect((await render(PersonNameComponent, { person, excludes })).text()).toBe(name);
  });

  it('is shown as the initials of the visible names if the picture is hidden or broken', async () => {
    const visibility = signal<PeopleVisibility | undefined>({ last_name: true });
    setUpStore({ provide: PEOPLE_VISIBILITY, useValue: visibility });
    const { element } = await render(PersonIconComponent, { person });
    const initials = () => element.querySelector('[data-initials]')?.getAttribute('data-initials');
    expect([initials(), element.querySelector('img')]).toEqual(['D', null]);

    visibility.set(undefined);
    await expect.poll(initials).toBe('AD');
  });

  it('sees their own picture even if the event hides pictures', async () => {
    const { dispatch } = setUpStore({ provide: PEOPLE_VISIBILITY, useValue: signal({ picture: false }) });
    const authenticatedPerson = { ...person, id: 7 } as unknown as AuthenticatedPerson;
    dispatch(AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson }));
    const isShown = async (id: number) =>
      !!(await render(PersonIconComponent, { person: { ...person, id } })).element.querySelector('img');
    expect([await isShown(7), await isShown(8)]).toEqual([true, false]);
  });
});
