import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { AuthenticationActions } from '@core/authentication/authentication.actions';
import { withoutSecrets } from '@core/authentication/without-secrets';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { newLogin } from '@testing/logins';
import { setUpStore } from '@testing/store-test-bed';
import { firstValueFrom, map, timer } from 'rxjs';
import { expect, test } from 'vitest';
import { AnalyticsDataStream } from './analytics-data-stream.service';
import { AnalyticsOptionsService } from './analytics-options.service';
import { AnalyticsService } from './analytics.service';

test('a report names the user, the event and the pages that led to it', () => {
  const { dispatch } = setUpStore();
  const analytics = TestBed.inject(AnalyticsService);
  const options = TestBed.inject(AnalyticsOptionsService);
  const categories: string[] = [];
  TestBed.inject(AnalyticsDataStream).event$.subscribe(({ category }) => categories.push(category));

  analytics.emit(options.viewPage('module', 12));
  analytics.emit(options.clickItem('agenda_list_item', 345));
  analytics.emit(options.viewPage('module', 13));
  dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: newLogin('t') }));
  analytics.emit(options.viewPage('', 7));
  analytics.setItemsFromNavigation({});
  analytics.emit(options.clickItem('widget', 1));

  expect(categories).toEqual([
    'app(demo).module(12)',
    'app(demo).module(12).agenda_list_item(345)',
    'app(demo).module(13)',
    'user(maya@example.org).app(demo).module(13).(7)',
    'user(maya@example.org).app(demo).widget(1)',
  ]);
});

test.each([
  ['on an open page', () => undefined, ['/demo/modules/2/agenda']],
  ['during a query rewrite', (router: Router) => rewriteQuery(router, { day: 2 }), ['/demo/modules/2/agenda']],
  [
    'while a list redirects to its only entry',
    (router: Router) => router.navigateByUrl('/demo/people', { info: 'same page' }),
    ['/demo/modules/2/agenda'],
  ],
  ['during a navigation', (router: Router) => router.navigateByUrl('/demo/people'), ['/demo/people']],
  ['on a URL that redirects', (router: Router) => router.navigateByUrl('/demo'), []],
])('analytics that start %s report each page once, and no redirect', async (_, move, reportedPages) => {
  setUpStore(provideRouter([{ path: '**', canActivate: [() => timer(0).pipe(map(() => true))], children: [] }]));
  const router = TestBed.inject(Router);
  await router.navigateByUrl('/demo/modules/2/agenda');
  const pages: string[] = [];
  TestBed.inject(AnalyticsDataStream).pageView$.subscribe(({ page_path }) => pages.push(page_path));

  move(router);
  TestBed.inject(AnalyticsService).initialise();
  await firstValueFrom(timer(20));
  expect(pages).toEqual(reportedPages);
});

test.each([
  ['/demo/modules/2/agenda?day=2#now', '/demo/modules/2/agenda?day=2#now'],
  ['/demo?sso_token=secret', '/demo'],
  ['/demo/people/4?tab=1&sso_token=secret&day=2', '/demo/people/4?tab=1&day=2'],
  ['/demo/reset?uid=4&token=secret', '/demo/reset'],
  ['/demo/verify/secret', '/demo/verify'],
  ['/verify/people/4', '/verify/people/4'],
])('%s is reported as %s', (url, reported) => expect(withoutSecrets(url)).toBe(reported));
