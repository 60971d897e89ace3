import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { provideRouterStore, routerReducer } from '@ngrx/router-store';
import { provideStore, Store } from '@ngrx/store';
import { map, timer } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { AnalyticsService } from '../analytics/analytics.service';
import { AppCoreActions } from '../app-core/app-core.actions';
import { isRecorded } from './is-recorded';
import { provideNavigationHistory } from './navigation-history.providers';
import { navigationHistoryFeature } from './navigation-history.reducer';
import { NavigationHistoryService } from './navigation-history.service';

afterEach(() => vi.useRealTimers());

it.each([
  ['/demo/modules/3/agenda?day=2', true],
  ['/installers24/people/12', true],
  ['/demo/modules/3/social-media/facebook/login', true],
  ['/annual-meeting', false],
  ['/demo?from=/a/b', false],
  ['/demo/login#top', false],
  ['/demo/reset/abc', false],
  ['/demo/install', false],
  ['/failed-to-load/demo', false],
  ['/demo/modules/3', false],
])('%s is recorded: %s', (url, recorded) => {
  expect(isRecorded(url)).toBe(recorded);
});

it('records settled pages once, goes back through them, and starts afresh with each event', async () => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'demo/slow', canActivate: [() => timer(100).pipe(map(() => true))], children: [] },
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
  const open = (url: string, stayMs = 300) => {
    void router.navigateByUrl(url);
    return vi.advanceTimersByTimeAsync(stayMs);
  };

  await open('/demo/modules/3/agenda', 100);
  await open('/demo/modules/3/agenda/list?day=2');
  await open('/demo/people/12');
  history.forget();
  await open('/demo/user/notes');
  expect(recorded()).toEqual(['/demo/modules/3/agenda/list?day=2', '/demo/user/notes']);

  history.back();
  await vi.advanceTimersByTimeAsync(300);
  expect([router.url, ...recorded()]).toEqual(Array(2).fill('/demo/modules/3/agenda/list?day=2'));

  await open('/demo/poll/3', 250);
  void router.navigateByUrl('/demo/slow', { replaceUrl: true });
  await vi.advanceTimersByTimeAsync(500);
  expect(recorded()).toEqual(['/demo/modules/3/agenda/list?day=2', '/demo/slow']);

  store.dispatch(AppCoreActions.initialiseAppSuccess());
  expect(recorded()).toEqual([]);
});
