import { TestBed } from '@angular/core/testing';
import { createAction, createReducer, on, props, provideStore, Store } from '@ngrx/store';
import { expect, test, vi } from 'vitest';
import { STORE_CONFIG } from './store-config';

test('an error in a reducer is reported, and the store continues to work', () => {
  const report = vi.spyOn(globalThis, 'reportError').mockReturnValue();
  const contactLoaded = createAction('Contact Loaded', props<{ contact: { id: number } }>());
  const ids = createReducer<number[]>(
    [],
    on(contactLoaded, (ids, { contact }) => [...ids, contact.id]),
  );
  TestBed.configureTestingModule({ providers: [provideStore({ ids }, STORE_CONFIG)] });
  const store = TestBed.inject<Store<{ ids: number[] }>>(Store);

  const contacts = JSON.parse('[{ "id": 1 }, null, { "id": 2 }]') as { id: number }[];
  for (const contact of contacts) store.dispatch(contactLoaded({ contact }));
  expect(store.selectSignal((state) => state.ids)()).toEqual([1, 2]);
  expect(report).toHaveBeenCalledOnce();
});
