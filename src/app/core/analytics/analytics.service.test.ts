import { TestBed } from '@angular/core/testing';
import { loginWith } from '@testing/logins';
import { setUpStore } from '@testing/store-test-bed';
import { expect, test } from 'vitest';
import { AuthenticationActions } from '../authentication/authentication.actions';
import { AnalyticsDataStream } from './analytics-data-stream.service';
import { AnalyticsOptionsService } from './analytics-options.service';
import { AnalyticsService } from './analytics.service';
import { withoutSecrets } from './without-secrets';

test('a report names the user, the event and the pages that led to it', () => {
  const { dispatch } = setUpStore();
  const analytics = TestBed.inject(AnalyticsService);
  const options = TestBed.inject(AnalyticsOptionsService);
  const categories: string[] = [];
  TestBed.inject(AnalyticsDataStream).event$.subscribe(({ category }) => categories.push(category));

  analytics.emit(options.viewPage('module', 12));
  analytics.emit(options.clickItem('agenda_list_item', 345));
  analytics.emit(options.viewPage('module', 13));
  dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: loginWith('t') }));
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
  ['/demo/modules/2/agenda?day=2#now', '/demo/modules/2/agenda?day=2#now'],
  ['/demo?sso_token=secret', '/demo'],
  ['/demo/people/4?tab=1&sso_token=secret&day=2', '/demo/people/4?tab=1&day=2'],
  ['/demo/reset?uid=4&token=secret', '/demo/reset'],
  ['/demo/verify/secret', '/demo/verify'],
  ['/verify/people/4', '/verify/people/4'],
])('%s is reported as %s', (url, reported) => expect(withoutSecrets(url)).toBe(reported));
