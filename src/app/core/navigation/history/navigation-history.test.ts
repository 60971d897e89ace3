import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, type NavigationBehaviorOptions } from '@angular/router';
import { AppCoreActions } from '@core/app/app-core.actions';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { isRecordedInHistory } from '@core/routing/is-recorded-in-history';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { provideRouterStore, routerReducer } from '@ngrx/router-store';
import { provideStore, Store } from '@ngrx/store';
import { map, timer } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { provideNavigationHistory } from './navigation-history.providers';
import { navigationHistoryFeature } from './navigation-history.reducer';
import { NavigationHistoryService } from './navigation-history.service';
import { PageStateService } from './page-state.service';

afterEach(() => vi.useRealTimers());

it.each([
  ['/demo/modules/3/agenda?day=2', true],
  ['/installers24/people/12', true],
  ['/demo/modules/3/social-media/facebook/login', true],
  ['/annual-meeting', false],
  ['/demo?from=/a/b', false],
  ['/failed-to-load/demo', false],
  ['/demo/modules/3', false],
])('%s is recorded: %s', (url, recorded) => {
  expect(isRecordedInHistory(url)).toBe(recorded);
});

function setUpHistory() {
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'demo/slow', canActivate: [() => timer(100).pipe(map(() => true))], children: [] },
        { path: 'demo/unsaved', canDeactivate: [() => false], children: [] },
        { path: '**', children: [] },
      ]),
      provideLocationMocks(),
      provideStore({ router: routerReducer }),
      provideRouterStore(),
      provideNavigationHistory(),
      { provide: AnalyticsService, useValue: { setItemsFromNavigation: vi.fn() } },
    ],
  });
  const router = TestBed.inject(Router);
  const store = TestBed.inject(Store);
  const history = TestBed.inject(NavigationHistoryService);
  const recorded = () =>
    store
      .selectSignal(navigationHistoryFeature.selectHistory)()
      .map(({ name }) => name);
  const open = (url: string, stayMs = 300, extras?: NavigationBehaviorOptions) => {
    void router.navigateByUrl(url, extras);
    return vi.advanceTimersByTimeAsync(stayMs);
  };
  return { router, store, history, recorded, open };
}

it('records each page once, goes back through the pages, and is empty in the next event', async () => {
  const { router, store, history, recorded, open } = setUpHistory();
  await open('/demo/modules/3/agenda', 100);
  await open('/demo/modules/3/agenda/list?day=2');
  await open('/demo/people/12');
  history.forget();
  await open('/demo/user/notes');
  expect(recorded()).toEqual(['/demo/modules/3/agenda/list?day=2', '/demo/user/notes']);

  history.back();
  await vi.advanceTimersByTimeAsync(300);
  expect([router.url, ...recorded()]).toEqual(Array(2).fill('/demo/modules/3/agenda/list?day=2'));

  store.dispatch(AppCoreActions.initialiseAppSuccess());
  expect(recorded()).toEqual([]);
});

it('goes back from the login page to the page before it, but never back to a login page', async () => {
  const { router, history, recorded, open } = setUpHistory();
  await open('/demo/people');
  await open('/demo/people/12');
  await open('/demo/login#top');
  history.back();
  await vi.advanceTimersByTimeAsync(300);
  expect([router.url, ...recorded()]).toEqual(['/demo/people/12', '/demo/people', '/demo/people/12']);

  await open('/demo/login');
  await open('/demo/people/12');
  expect(recorded()).toEqual(['/demo/people', '/demo/people/12']);

  await open('/demo/login');
  await open('/demo/reset/abc');
  await open('/demo/modules/3/social-media/facebook/login');
  expect(recorded()).toEqual(['/demo/people', '/demo/people/12', '/demo/modules/3/social-media/facebook/login']);
});

it('replaces the entry of a replaced page, even if the next page opens late', async () => {
  const { router, recorded, open } = setUpHistory();
  const replaceUrl = true;
  await open('/demo/people');
  await open('/demo/people/12', 100);
  await open('/demo/404', 300, { replaceUrl });
  expect(recorded()).toEqual(['/demo/people', '/demo/404']);

  // Each of these pages replaces the previous page. `/demo` is never recorded. The poll is recorded 300 ms after it
  // opens, while the guard of `/demo/slow` is running. `/demo/slow` must then replace the poll's entry, too.
  await open('/demo', 50, { replaceUrl });
  await open('/demo/poll/3', 250, { replaceUrl });
  await open('/demo/slow', 500, { replaceUrl });
  expect(recorded()).toEqual(['/demo/people', '/demo/slow']);

  // A menu also replaces the page, but a second tap on the same menu entry replaces nothing more.
  await open('/demo/user/notes', 300, { info: 'from menu' });
  await open('/demo/user/notes', 300, { info: 'from menu' });
  expect(recorded()).toEqual(['/demo/people', '/demo/user/notes']);

  // `rewriteQuery` must update the URL in the page's entry immediately. If another page replaces this page right after,
  // the entry to replace is found by its URL.
  await open('/demo/meetings?person=12');
  rewriteQuery(router, {});
  await vi.advanceTimersByTimeAsync(50);
  expect(recorded()).toEqual(['/demo/people', '/demo/user/notes', '/demo/meetings']);
  await open('/demo/slow', 500, { replaceUrl });
  expect(recorded()).toEqual(['/demo/people', '/demo/user/notes', '/demo/slow']);
});

it("keeps all entries when the user presses the browser's Back button", async () => {
  const { router, recorded, open } = setUpHistory();
  router.setUpLocationChangeListener();
  await open('/demo/people');
  await open('/demo/people/12');
  TestBed.inject(Location).back();
  await vi.advanceTimersByTimeAsync(400);
  expect(recorded()).toEqual(['/demo/people', '/demo/people/12', '/demo/people']);
});

it('keeps the entry of a page that a guard does not let the user leave', async () => {
  const { history, recorded, open } = setUpHistory();
  await open('/demo/people');
  await open('/demo/unsaved');
  history.back();
  await vi.advanceTimersByTimeAsync(300);
  expect(recorded()).toEqual(['/demo/people', '/demo/unsaved']);
});

it("restores a page's state after Back, but neither for a new visit nor for the next user", async () => {
  const { store, history, open } = setUpHistory();
  const pageState = TestBed.inject(PageStateService);
  pageState.keep('search', () => 'trams');
  const back = () => {
    history.back();
    return vi.advanceTimersByTimeAsync(300);
  };
  await open('/demo/people');
  await open('/demo/people/12');
  await back();
  expect(pageState.recall('search')).toBe('trams');

  await open('/demo/people/12');
  await open('/demo/people');
  expect(pageState.recall('search')).toBeUndefined();

  store.dispatch(AuthenticationActions.logout());
  await open('/demo/login');
  await back();
  expect(pageState.recall('search')).toBeUndefined();
});
