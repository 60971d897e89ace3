import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { environment } from '@environments/environment';
import { expect, it } from 'vitest';
import { AppConfigService } from './app-config.service';

it('a configuration that was put right leaves nothing of the wrong one', () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const config = TestBed.inject(AppConfigService);
  const backend = TestBed.inject(HttpTestingController);
  const { API_URL } = environment;
  for (const file of [{ API_URL: 'https://wrong.example/', realtimeClientOptions: { port: 1 } }, {}]) {
    config.loadAgain('demo').subscribe();
    backend.expectOne(({ url }) => url.endsWith('/demo/assets/data/appConfig.json')).flush(file);
  }
  expect([environment.API_URL, environment.realtimeClientOptions]).toEqual([API_URL, {}]);
});
