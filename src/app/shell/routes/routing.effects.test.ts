import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavigationCancel, provideRouter, Router } from '@angular/router';
import { NavigationActions } from '@core/routing/navigation.actions';
import { provideNotFoundOn } from '@core/routing/not-found-failures';
import { provideEffects } from '@ngrx/effects';
import { provideRouterStore, routerReducer } from '@ngrx/router-store';
import { createAction, provideStore, Store, type Action } from '@ngrx/store';
import { filter, firstValueFrom } from 'rxjs';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { NotFoundEffects } from './not-found.effects';
import { RoutingEffects } from './routing.effects';

const { goToAppModule, goToAppModulePage, goToAppPage, goToAppUserPage, goToPage } = NavigationActions;
const detailFailed = createAction('[Test Api] Fetch Detail Failure');

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'demo/modules/:moduleId/agenda', children: [] },
        { path: '**', children: [] },
      ]),
      provideLocationMocks(),
      provideStore({ router: routerReducer, appCore: () => ({ appName: 'demo' }) }),
      provideRouterStore(),
      provideEffects(NotFoundEffects, RoutingEffects),
      provideNotFoundOn(detailFailed),
      { provide: ErrorHandler, useValue: { handleError: vi.fn() } },
    ],
  });
});

async function expectNavigation(action: Action, url: string) {
  TestBed.inject(Store).dispatch(action);
  await expect.poll(() => TestBed.inject(Router).url).toBe(url);
}

it.each([
  [goToAppModule({ urlSegments: [7, 'html'] }), '/demo/modules/7/html'],
  [goToAppModulePage({ urlSegments: ['session/5'] }), '/demo/modules/12/session/5'],
  [goToAppPage({ urlSegments: ['people', 3], extras: { queryParams: { tab: 'a' } } }), '/demo/people/3?tab=a'],
  [goToAppUserPage({ urlSegments: ['alerts'] }), '/demo/user/alerts'],
  [goToPage({ urlSegments: ['', 'expo', 'map/2'] }), '/expo/map/2'],
  [goToPage({ urlSegments: ['/expo/session/4/'] }), '/expo/session/4'],
  [goToPage({ urlSegments: ['DEMO/session/4'] }), '/demo/session/4'],
  [goToPage({ urlSegments: ['', ''] }), '/'],
  [detailFailed(), '/demo/404'],
])('$type opens its page, case %#', async (action, url) => {
  await TestBed.inject(Router).navigateByUrl('/demo/modules/12/agenda');
  await expectNavigation(action, url);
});

it('goToAppModulePage does nothing while no module is open, and still works afterwards', async () => {
  const router = TestBed.inject(Router);
  TestBed.inject(Store).dispatch(goToAppModulePage({ urlSegments: ['list'] }));
  expect(router.currentNavigation()).toBeNull();

  await router.navigateByUrl('/demo/modules/12/agenda');
  await expectNavigation(goToAppModulePage({ urlSegments: ['list'] }), '/demo/modules/12/list');
});

it.each([
  { action: goToPage, ids: ['tos-dialog', 'picture'], dismissed: ['picture'] },
  { action: goToPage, ids: ['picture', 'tos-dialog'], dismissed: [] },
  { action: goToAppPage, ids: ['picture'], dismissed: [] },
])('$action.type with the open modals $ids closes $dismissed', ({ action, ids, dismissed }) => {
  const closed: string[] = [];
  for (const id of ids) {
    const modal = Object.assign(document.createElement('ion-modal'), { id, dismiss: () => closed.push(id) });
    document.body.append(modal);
    onTestFinished(() => modal.remove());
  }
  TestBed.inject(Store).dispatch(action({ urlSegments: ['expo'] }));
  expect(closed).toEqual(dismissed);
});

it.each([
  { kinds: ['ion-popover', 'ion-alert'], backdropDismiss: true, dismissed: ['ion-alert'] },
  { kinds: ['ion-popover', 'ion-modal'], backdropDismiss: false, dismissed: [] },
])(
  'Back with the open overlays $kinds closes $dismissed and stays on the page',
  async ({ kinds, backdropDismiss, dismissed }) => {
    const router = TestBed.inject(Router);
    router.setUpLocationChangeListener();
    await router.navigateByUrl('/demo/people');
    await router.navigateByUrl('/demo/people/12');
    const closed: string[] = [];
    for (const kind of kinds) {
      // Creates a plain element, without the HTML namespace. If an earlier test has loaded Ionic's component of this
      // name, an HTML element would become this component, and be hidden.
      const element = document.createElementNS(null, kind);
      const overlay = Object.assign(element, { backdropDismiss, dismiss: () => closed.push(kind) });
      document.body.append(overlay);
      onTestFinished(() => overlay.remove());
    }
    const cancelled = firstValueFrom(router.events.pipe(filter((event) => event instanceof NavigationCancel)));
    TestBed.inject(Location).back();
    await cancelled;
    expect([router.url, ...closed]).toEqual(['/demo/people/12', ...dismissed]);
  },
);
