import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngrx/store';
import { expect, test, vi } from 'vitest';
import { STORE_CONFIG } from './store-config';

test('an answer that a reducer cannot read is reported, and the store lives on', () => {
  const report = vi.spyOn(globalThis, 'reportError').mockReturnValue();
  const ids = (held: number[] = [], { answer }: { type: string; answer?: { id: number } | null }) =>
    answer === undefined ? held : [...held, answer!.id];
  TestBed.configureTestingModule({ providers: [provideStore({ ids }, STORE_CONFIG)] });
  const store = TestBed.inject<Store<{ ids: number[] }>>(Store);

  for (const answer of [{ id: 1 }, null, { id: 2 }]) store.dispatch({ type: 'Answered', answer });
  expect(store.selectSignal((state) => state.ids)()).toEqual([1, 2]);
  expect(report).toHaveBeenCalledOnce();
});
