import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { FirebaseService } from '@core/data/presence/firebase.service';
import { environment } from '@environments/environment';
import { provideStore } from '@ngrx/store';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { AppConfigService } from './app-config.service';

function deploy(file: object): void {
  TestBed.inject(AppConfigService).reloadAppConfig('demo').subscribe();
  TestBed.inject(HttpTestingController)
    .expectOne(({ url }) => url.endsWith('/demo/assets/data/appConfig.json'))
    .flush(file);
}

beforeEach(() =>
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting(), provideStore()] }),
);
afterEach(() => deploy({}));

it('a corrected configuration replaces all settings of the wrong one', () => {
  const { API_URL } = environment;
  deploy({ API_URL: 'https://wrong.example/', realtimeClientOptions: { port: 1 } });
  deploy({});
  expect([environment.API_URL, environment.realtimeClientOptions]).toEqual([API_URL, {}]);
});

it('a configuration cannot redirect the presence database', () => {
  const { apiKey } = environment.firebase;
  deploy({ firebase: { apiKey: apiKey ? '' : 'elsewhere', refreshInterval: 5 } });
  expect(environment.firebase.refreshInterval).toBe(5);
  expect(TestBed.inject(FirebaseService).isConfigured).toBe(apiKey !== '');
});
