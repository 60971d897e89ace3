import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { NativeBridgeService } from '@core/native/native-bridge.service';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { rootRedirectGuard } from '../guards/root-redirect.guard';
import { StatusBarService } from './status-bar.service';

function setUp(packageId = '') {
  const StatusBar = { setOverlaysWebView: vi.fn(), setStyle: vi.fn() };
  const bridge = {
    isNative: true,
    isPluginAvailable: () => true,
    app: Promise.resolve({ App: { getInfo: () => Promise.resolve({ id: packageId }) } }),
    statusBar: Promise.resolve({ StatusBar, Style: { Dark: 'dark', Light: 'light' } }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '', canActivate: [rootRedirectGuard], children: [{ path: ':appName', children: [] }] }]),
      provideLocationMocks(),
      { provide: NativeBridgeService, useValue: bridge },
    ],
  });
  return { router: TestBed.inject(Router), StatusBar };
}

afterEach(() => vi.useRealTimers());

it.each([
  ['com.pelvaro.Summit', '/summit'],
  ['com.pelvaro.container', '/container'],
  ['com.pelvaro.app', '/container'],
  ['com.pelvaro', '/container'],
])('the package %s opens %s', async (packageId, url) => {
  const { router } = setUp(packageId);
  await router.navigateByUrl('/');
  expect(router.url).toBe(url);
});

it('the status bar is checked once after a burst of navigations, however many events were opened', async () => {
  vi.useFakeTimers();
  const { router, StatusBar } = setUp();
  const toolbar = document.body.appendChild(document.createElement('pv-toolbar'));
  onTestFinished(() => toolbar.remove());
  toolbar.appendChild(document.createElement('button')).style.color = 'white';

  TestBed.inject(StatusBarService).initialise();
  TestBed.inject(StatusBarService).initialise();
  for (const url of ['/a', '/b', '/c']) await router.navigateByUrl(url);
  await vi.advanceTimersByTimeAsync(400);

  expect(StatusBar.setStyle.mock.calls).toEqual([[{ style: 'dark' }]]);
});
