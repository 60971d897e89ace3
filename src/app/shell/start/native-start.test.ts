import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { NativeBridgeService } from '@core/device/native/native-bridge.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { ErrorDialogsService } from '@core/overlays/dialogs/error-dialogs.service';
import { NEVER } from 'rxjs';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { rootRedirectGuard } from '../guards/root-redirect.guard';
import { SplashScreenService } from './splash-screen.service';
import { StatusBarService } from './status-bar.service';

function setUp(packageId = '') {
  const StatusBar = { setBackgroundColor: vi.fn(), setOverlaysWebView: vi.fn(), setStyle: vi.fn() };
  const SplashScreen = { hide: vi.fn() };
  const bridge = {
    isNative: true,
    isPluginAvailable: () => true,
    app: Promise.resolve({ App: { getInfo: () => Promise.resolve({ id: packageId }) } }),
    splashScreen: Promise.resolve({ SplashScreen }),
    statusBar: Promise.resolve({ StatusBar, Style: { Dark: 'dark', Light: 'light' } }),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '', canActivate: [rootRedirectGuard], children: [{ path: ':appName', children: [] }] }]),
      provideLocationMocks(),
      { provide: NativeBridgeService, useValue: bridge },
      { provide: DialogService, useValue: { showError: () => NEVER } },
    ],
  });
  return { router: TestBed.inject(Router), SplashScreen, StatusBar };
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

it('the status bar is readable at first, and gets the toolbar’s colours once after several navigations', async () => {
  vi.useFakeTimers();
  const { router, StatusBar } = setUp();
  const toolbar = document.body.appendChild(document.createElement('pv-toolbar'));
  onTestFinished(() => toolbar.remove());
  toolbar.style.backgroundColor = 'navy';
  toolbar.appendChild(document.createElement('button')).style.color = 'white';

  TestBed.inject(StatusBarService).initialise();
  TestBed.inject(StatusBarService).initialise();
  await vi.waitFor(() => expect(StatusBar.setStyle.mock.calls).toEqual([[{ style: 'light' }]]));
  for (const url of ['/a', '/b', '/c']) await router.navigateByUrl(url);
  await vi.advanceTimersByTimeAsync(400);

  await vi.waitFor(() => expect(StatusBar.setStyle.mock.calls).toEqual([[{ style: 'light' }], [{ style: 'dark' }]]));
  expect(StatusBar.setBackgroundColor.mock.calls).toEqual([[{ color: '#FFFFFF' }], [{ color: '#000080' }]]);

  // The login page may have no toolbar.
  toolbar.remove();
  document.body.style.cssText = 'background-color: ivory; color: black';
  onTestFinished(() => document.body.removeAttribute('style'));
  await router.navigateByUrl('/d');
  await vi.advanceTimersByTimeAsync(400);
  await vi.waitFor(() => expect(StatusBar.setStyle).toHaveBeenLastCalledWith({ style: 'light' }));
  expect(StatusBar.setBackgroundColor).toHaveBeenLastCalledWith({ color: '#FFFFF0' });
});

it('the native splash screen is hidden when a dialog shows a server error during the start', async () => {
  const { SplashScreen } = setUp();
  TestBed.inject(SplashScreenService);
  TestBed.tick();
  expect(SplashScreen.hide).not.toHaveBeenCalled();
  TestBed.inject(ErrorDialogsService).show('This sign-in has expired.').subscribe();
  TestBed.tick();
  await vi.waitFor(() => expect(SplashScreen.hide).toHaveBeenCalledOnce());
});
