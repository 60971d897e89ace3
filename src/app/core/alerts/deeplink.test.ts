import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { AppCoreApiActions } from '@core/app/app-core.actions';
import { appCoreFeature } from '@core/app/app-core.reducer';
import type { AppSettings } from '@core/app/app-settings.model';
import { ContainerService } from '@core/app/environment/container.service';
import { PortalService } from '@core/app/portal/portal.service';
import { runLeaveCallback } from '@core/routing/leave-callback';
import { environment } from '@environments/environment';
import { provideState, provideStore, Store } from '@ngrx/store';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { DeeplinkService } from './deeplink.service';
import { parseActionLink } from './parse-deeplink';

it.each([
  ['https://any.example/open-poll?targetAppUrl=expo&id=4', 'live-polling'],
  ['open-survey?id=4&targetAppUrl=expo?id=5', 'poll'],
  ['open-map/open-session?targetAppUrl=expo&id=4', 'session'],
  ['open-door?targetAppUrl=expo&id=4', undefined],
  ['open-map?targetAppUrl=&id=4', undefined],
  ['open-map?targetAppUrl=expo', undefined],
  ['open-map?targetAppUrl=expo&id=..%2F4', undefined],
])('%s opens the page %s', (link, page) => {
  expect(parseActionLink(link)).toEqual(page && { targetAppUrl: 'expo', page, id: 4 });
});

describe('following an action link', () => {
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideRouter([
          {
            path: '**',
            canActivate: [
              () => {
                // Replaces the event's guard, which runs the callback if the current page allows the navigation.
                runLeaveCallback(TestBed.inject(Router).currentNavigation());
                return true;
              },
            ],
            children: [],
          },
        ]),
        provideLocationMocks(),
        provideStore(),
        provideState(appCoreFeature),
      ],
    });
    const appSettings = { url_name: 'demo', name: 'Summit' } as AppSettings;
    TestBed.inject(Store).dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings }));
  });
  afterEach(() => localStorage.clear());

  it.each([
    { target: 'demo', portalConfig: undefined, choice: undefined },
    { target: 'expo', portalConfig: { target: 'expo', portal: 'demo', portal_name: 'Summit' }, choice: undefined },
    { target: 'app', portalConfig: undefined, choice: 'app' },
  ])('opens the page in $target, and stores the portal or the container', async ({ target, portalConfig, choice }) => {
    TestBed.inject(DeeplinkService).handle(`open-session?targetAppUrl=${target}&id=42`);
    TestBed.inject(HttpTestingController)
      .expectOne(`${environment.API_URL}apps/${target}/`)
      .flush({ url_name: target });

    await expect.poll(() => TestBed.inject(Router).url).toBe(`/${target}/session/42`);
    expect(TestBed.inject(PortalService).getPortalConfigForApp(target)).toEqual(portalConfig);
    expect(TestBed.inject(ContainerService).getApp()).toBe(choice);
  });

  it('is cancelled if the user opens another page meanwhile', async () => {
    const router = TestBed.inject(Router);
    TestBed.inject(DeeplinkService).handle('open-session?targetAppUrl=expo&id=42');
    await router.navigateByUrl('/demo/people');
    expect(TestBed.inject(HttpTestingController).expectOne(`${environment.API_URL}apps/expo/`).cancelled).toBe(true);
  });

  it('cannot change the path of the request', () => {
    for (const target of ['..', '..%2Fusers%3F']) {
      TestBed.inject(DeeplinkService).handle(`open-session?targetAppUrl=${target}&id=42`);
    }
    const sent = TestBed.inject(HttpTestingController).match(() => true);
    expect(sent.map(({ request }) => request.url)).toEqual([`${environment.API_URL}apps/..%2Fusers%3F/`]);
  });
});
