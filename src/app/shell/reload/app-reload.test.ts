import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, withRouterConfig } from '@angular/router';
import { expect, it } from 'vitest';
import type { HistoryState } from './app-reload.service';

it('the router numbers the history entries in `ɵrouterPageId`, which a reload continues', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }], withRouterConfig({ canceledNavigationResolution: 'computed' })),
      provideLocationMocks(),
    ],
  });
  const router = TestBed.inject(Router);
  const location = TestBed.inject(Location);
  const countAt = async (url: string) => {
    await router.navigateByUrl(url);
    const { ɵrouterPageId: count } = location.getState() as HistoryState;
    return count;
  };
  expect([await countAt('/a'), await countAt('/b')]).toEqual([1, 2]);
});
