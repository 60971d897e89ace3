import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import type { PortalApp } from '@core/app/portal/portal.model';
import { PortalService } from '@core/app/portal/portal.service';
import { Actions, ofType, provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, expect, test, vi } from 'vitest';
import { PortalEntryEffects } from './portal-entry.effects';
import { passesFilter, PORTAL_FILTERS } from './portal-filters';
import { PortalListPageActions } from './portal.actions';
import { PortalEffects } from './portal.effects';
import { portalFeature } from './portal.reducer';
import { PortalSelectors } from './portal.selectors';

const NOW = '2026-06-10T10:00:00Z';
const entry = { id: 3, module: 22, related_app: 'child', app_name: 'Child', featured: false } as PortalApp;

const setUp = () =>
  setUpStore(provideRouter([]), provideState(portalFeature), provideEffects(PortalEffects, PortalEntryEffects));

afterEach(() => localStorage.clear());

test.each([
  ['2026-06-09T10:00:00Z', '2026-06-11T10:00:00Z', ['all', 'live']],
  ['2026-06-09T10:00:00Z', '2026-06-10T11:00:00+02:00', ['all', 'past']],
  ['2026-06-11T10:00:00Z', '2026-06-12T10:00:00Z', ['all', 'upcoming']],
  [NOW, '2026-06-12T10:00:00Z', ['all', 'live', 'upcoming']],
])('an event from %s to %s matches the filters %j', (start, end, expected) => {
  const passed = Object.entries(PORTAL_FILTERS).filter(([, name]) =>
    passesFilter({ featured: false, start, end }, name, Date.parse(NOW)),
  );
  expect(passed.map(([key]) => key)).toEqual(expected);
});

test('a failed refresh keeps the list of events, and another portal does not show that list', () => {
  const { dispatch, read, requests, respondWithError } = setUp();
  const view = () => read(PortalSelectors.selectListView);
  dispatch(PortalListPageActions.enterPage({ moduleId: 22 }));
  const [apps, module] = requests('/22/portal/');
  apps?.flush([entry]);
  module?.flush({ id: 22 });

  dispatch(PortalListPageActions.refreshPageData({ moduleId: 22 }));
  respondWithError('/22/portal/apps/');
  expect(view()).toMatchObject({ status: 'loaded', others: [entry] });

  dispatch(PortalListPageActions.enterPage({ moduleId: 23 }));
  respondWithError('/23/portal/apps/');
  expect(view()).toMatchObject({ status: 'failed', others: [] });
  expect(read(PortalSelectors.selectPortalModule)).toBeUndefined();
});

test('leaving the page while an event is opening cancels the navigation', () => {
  const { dispatch, respond } = setUp();
  const goToChild = vi.fn();
  TestBed.inject(Actions).pipe(ofType(PortalListPageActions.goToPortalState)).subscribe(goToChild);
  const openEvent = (leave: boolean) => {
    dispatch(PortalListPageActions.goToPortalApp({ portalApp: entry }));
    if (leave) dispatch(PortalListPageActions.leavePage());
    respond('/modules/22/portal/apps/3/authorize/');
  };
  openEvent(true);
  expect(goToChild).not.toHaveBeenCalled();
  openEvent(false);
  expect(goToChild).toHaveBeenCalledOnce();
});

test('the first read moves the portal record of an earlier version to the event that the record names', () => {
  const legacy = { target: 'child', portal: 'parent', portal_name: 'Parent' };
  localStorage.setItem('portal-return', JSON.stringify(legacy));
  setUp();
  const portal = TestBed.inject(PortalService);

  expect(portal.getPortalConfigForApp('other')).toEqual(legacy);
  expect(portal.getPortalConfigForApp('other')).toBeUndefined();
  expect(portal.getPortalConfigForApp('child')).toEqual(legacy);
});
