import { TestBed } from '@angular/core/testing';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import { appCoreFeature } from '@core/app/app-core.reducer';
import type { AppSettings } from '@core/app/app-settings.model';
import { AuthenticationActions, AuthenticationApiActions } from '@core/authentication/authentication.actions';
import { authenticationFeature } from '@core/authentication/authentication.reducer';
import { WindowToken } from '@core/device/browser/window.token';
import type { InAppNotification } from '@core/overlays/notifications/notification.model';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { NotificationsService } from '@core/overlays/notifications/notifications.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { FirstRenderService } from '@core/routing/first-render.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { environment } from '@environments/environment';
import { Actions, ofType } from '@ngrx/effects';
import { provideState, provideStore, Store } from '@ngrx/store';
import { newLogin } from '@testing/logins';
import { Subject } from 'rxjs';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { cssUrl } from './css-url';
import { LinkClickInterceptor } from './link-click-interceptor.service';
import { OutsidePageService } from './outside-page.service';
import { attendeeLink, httpUrl, parseLink } from './safe-url';
import { UrlUtilityService } from './url-utility.service';

const API = environment.API_URL;
const FILE = `${API}apps/demo/ical/`;
const inAnHour = () => new Date(Date.now() + 3_600_000).toISOString();

function setUp({ custom_domains = '', userAgent = 'Chrome Safari', platform = 'web', isStandalone = false } = {}) {
  const opened: string[] = [];
  const toast = vi.fn();
  const cards: InAppNotification[] = [];
  const settled$ = new Subject<true>();
  const window = {
    navigator: { userAgent, userActivation: { isActive: true, hasBeenActive: true } },
    event: undefined as Event | undefined,
    matchMedia: () => ({ matches: isStandalone }),
    location: {
      set href(url: string) {
        opened.push(`here ${url}`);
      },
    },
    Capacitor: { getPlatform: () => platform },
    open: (url: string, target: string, features: string) => opened.push(`${target} ${features} ${url}`),
    document: {
      createElement: () => ({
        href: '',
        click() {
          opened.push(`link ${this.href}`);
        },
      }),
    },
  };
  TestBed.configureTestingModule({
    providers: [
      provideStore(),
      provideState(appCoreFeature),
      provideState(authenticationFeature),
      { provide: WindowToken, useValue: window },
      { provide: ToastService, useValue: { errorUnlessShown: toast } },
      { provide: FirstRenderService, useValue: { settled$ } },
    ],
  });
  const store = TestBed.inject(Store);
  const appSettings = { url_name: 'demo', custom_domains } as AppSettings;
  store.dispatch(AppCoreActions.initialiseApp({ appName: 'demo' }));
  store.dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings }));
  store.dispatch(AuthenticationActions.setUserAuthInfo({ userAuthInfo: newLogin('t') }));
  TestBed.inject(Actions)
    .pipe(ofType(NavigationActions.goToPage))
    .subscribe(({ urlSegments, extras }) =>
      opened.push(`app ${urlSegments.join('|')} ${JSON.stringify(extras?.queryParams)}`),
    );
  TestBed.inject(Actions)
    .pipe(ofType(NotificationsActions.showNotification))
    .subscribe(({ notification }) => cards.push(notification));
  const grant = (token: string, expires = inAnHour()) =>
    store.dispatch(AuthenticationApiActions.getDownloadTokenSuccess({ token, expires }));
  const urls = TestBed.inject(UrlUtilityService);
  return { urls, store, opened, toast, grant, settled$, ...window.navigator, window, cards };
}

describe('opening a link', () => {
  const outside = (url: string): [string, string] => [url, `_blank noopener ${url}`];

  it.each<[string, string | undefined]>([
    ['/demo/a%20b?tab=1&tab=2#top', 'app |demo|a b {"tab":["1","2"]}'],
    ['/other', 'app |other {}'],
    [`${location.origin}/demo/people/4`, 'app |demo|people|4 {}'],
    ['https://app.pelvaro.example/demo', 'app |demo {}'],
    outside(`${location.origin}/demo2`),
    outside('https://news.example/demo'),
    outside('https://notpelvaro.example/demo'),
    outside(`https://evil.example/?x=${API}`),
    outside('https://evil.example/meet.pelvaro.example?mailto:'),
    outside(`${API}apps/other/ical/`),
    ['//evil.example/demo', '_blank noopener https://evil.example/demo'],
    ['/\\evil.example/demo', `_blank noopener ${location.protocol}//evil.example/demo`],
    ['https://meet.pelvaro.example/demo', '_system noopener https://meet.pelvaro.example/demo'],
    ['MAILTO:maya@example.org', 'here mailto:maya@example.org'],
    ['tel:+4412', 'here tel:+4412'],
    [`${FILE}?day=1#p2`, `_blank noopener ${FILE}?day=1&token=secret#p2`],
    [' Java\tScript:alert(1)', undefined],
    ['data:text/html,x', undefined],
    ['vbscript:x', undefined],
    ['about:blank', undefined],
    ['wss://news.example/', undefined],
    ['', undefined],
  ])('%s', async (link, expected) => {
    const { urls, opened, grant } = setUp();
    grant('secret');
    await urls.open(link);
    expect(opened).toEqual(expected ? [expected] : []);
  });

  it.each(['summit.example', 'https://summit.example/'])(
    "treats the event's URL on the custom domain %s as a page of the app",
    (custom_domains) => {
      const { urls } = setUp({ custom_domains });
      expect(['demo/x', 'other'].map((path) => urls.isAppUrl(`https://summit.example/${path}`))).toEqual([true, false]);
    },
  );

  it('opens an external page in the same tab in Safari', async () => {
    const { urls, opened } = setUp({ userAgent: 'Safari' });
    await urls.open('https://news.example/');
    expect(opened).toEqual(['here https://news.example/']);
  });

  it.each([
    ['+44 (20) 79-46', '+44207946'],
    ['+44 (0)20 7946 0018', '+442079460018'],
    ['0044(0)20 7946 0018', '00442079460018'],
    ['+39 (0)6 6982', '+39066982'],
    ['(0)20 7946 0018', '02079460018'],
    ['+49 30 1234-(0)', '+493012340'],
  ])('for %s dials %s', (written, dialled) => {
    const { urls, opened } = setUp();
    urls.openPhoneNumber(written);
    expect(opened).toEqual([`here tel:${dialled}`]);
  });

  it("opens an e-mail address in the system's mail app in a native build", () => {
    const { urls, opened } = setUp({ platform: 'android' });
    urls.openEmail('maya@example.org');
    expect(opened).toEqual(['_system noopener mailto:maya@example.org']);
  });

  it('waits for a new download token, and opens nothing if the request fails or the user logs out', async () => {
    const { urls, store, opened, toast, grant } = setUp();
    grant('stale', '2020-01-01T00:00:00Z');
    const failed = urls.open(`${FILE}?first`);
    store.dispatch(AuthenticationApiActions.getDownloadTokenFailure({ error: 'down' }));
    const renewed = urls.open(FILE);
    grant('fresh', '2020-01-01T00:00:00Z');
    const abandoned = urls.open(FILE);
    store.dispatch(AuthenticationActions.logout());
    await Promise.all([failed, renewed, abandoned]);
    expect(opened).toEqual([`_blank noopener ${FILE}?token=fresh`]);
    expect(toast).not.toHaveBeenCalled();
  });

  it('shows a card for a link that opens too late after a tap, and opens a double-tapped file once', async () => {
    const { urls, opened, grant, userActivation, cards } = setUp();
    const taps = [urls.open(FILE), urls.open(FILE)];
    userActivation.isActive = false;
    grant('late');
    await Promise.all(taps);
    await urls.open('https://news.example/');
    await urls.open('tel:+4412');
    expect(opened).toEqual(['here tel:+4412']);

    userActivation.isActive = true;
    cards.forEach((card) => TestBed.inject(NotificationsService).press(card));
    await vi.waitFor(() =>
      expect(opened.slice(1)).toEqual(
        ['https://news.example/', `${FILE}?token=late`].map((url) => `_blank noopener ${url}`),
      ),
    );
  });

  it('opens a late download without a tap in Safari, unless the user has left the page', async () => {
    const { urls, opened, grant, userActivation, cards } = setUp({ userAgent: 'Safari' });
    userActivation.isActive = false;
    const download = urls.open(FILE);
    grant('late', '2020-01-01T00:00:00Z');
    await download;
    expect(opened).toEqual([`here ${FILE}?token=late`]);

    const leftDownload = urls.open(FILE);
    const page = location.href;
    history.replaceState(null, '', '/demo/people');
    onTestFinished(() => history.replaceState(null, '', page));
    grant('later');
    await leftDownload;
    expect([opened.length, cards.length]).toEqual([1, 1]);
  });

  it("opens the target of a direct link's URL only after the first page is drawn, so that Back works", async () => {
    const { urls, opened, settled$, userActivation } = setUp({ userAgent: 'Safari' });
    userActivation.hasBeenActive = false;
    await urls.open('https://rooms.example/', 'https://demo.example/modules/21');
    await urls.open('tel:+4412');
    expect(opened).toEqual([]);
    settled$.next(true);
    expect(opened).toEqual(['link https://rooms.example/', 'here tel:+4412']);
  });

  it("opens the target of a direct link's URL even if the cookie banner was tapped meanwhile", async () => {
    const { urls, opened, settled$, userActivation } = setUp({ userAgent: 'Safari' });
    userActivation.hasBeenActive = false;
    await urls.open('https://guide.example/');
    userActivation.hasBeenActive = true;
    settled$.next(true);
    expect(opened).toEqual(['link https://guide.example/']);
  });

  it.each([
    ['Safari', 'AppleWebKit Safari', false],
    ['an app on an iPhone’s home screen', 'AppleWebKit Mobile', true],
  ])('opens a meeting from %s only during a tap, and otherwise shows a card', async (_, userAgent, isStandalone) => {
    const { urls, opened, window, cards } = setUp({ userAgent, isStandalone });
    for (let taps = 0; taps < 2; taps++) await urls.open('https://meet.pelvaro.example/4');
    expect([opened.length, new Set(cards.map(({ id }) => id)).size]).toEqual([0, 1]);

    window.event = new Event('click');
    cards.slice(1).forEach((card) => TestBed.inject(NotificationsService).press(card));
    expect(opened).toEqual(['_system noopener https://meet.pelvaro.example/4']);
  });

  it.each(['Android 16; wv) AppleWebKit Chrome Safari', 'iPhone) AppleWebKit Mobile'])(
    'replaces the app in an in-app browser: %s',
    async (userAgent) => {
      const { urls, opened, userActivation, cards } = setUp({ userAgent });
      userActivation.isActive = false;
      const links = ['https://meet.pelvaro.example/4', 'https://news.example/'];
      for (const link of links) await urls.open(link);
      expect(opened).toEqual(links.map((link) => `here ${link}`));

      // Each link was requested on an earlier page. The user may be typing on the current page, so the link must wait
      // for a tap on a card.
      for (const link of links) await urls.open(link, 'https://demo.example/an-earlier-page');
      expect([opened.length, cards.length]).toEqual([2, 2]);

      // A link that a page opens automatically must wait for a tap, too. Otherwise, it would open again whenever the
      // user goes back to the page.
      TestBed.inject(OutsidePageService).openInNewWindow('https://social.example/');
      expect([opened.length, cards.length]).toEqual([2, 3]);
    },
  );

  it("reuses a download token only briefly, because the phone's clock may be hours behind the server's", async () => {
    const { urls, opened, grant } = setUp();
    grant('old');
    await urls.open(FILE);
    vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 120_000);
    const later = urls.open(FILE);
    grant('new');
    await later;
    vi.restoreAllMocks();
    expect(opened).toEqual(['old', 'new'].map((token) => `_blank noopener ${FILE}?token=${token}`));
  });

  it('shows an error if no download token is available', async () => {
    const { urls, store, toast } = setUp();
    const download = urls.open(FILE);
    store.dispatch(AuthenticationApiActions.getDownloadTokenFailure({ error: 'down' }));
    await download;
    expect(toast).toHaveBeenCalledWith('down');
  });

  it.each([
    ['https://news.example/', false, 1],
    ['#top', false, 0],
    ['/demo/routed', true, 0],
  ])('intercepts a click inside a link to %s', (href, isRouterLink, times) => {
    const { opened } = setUp();
    TestBed.inject(LinkClickInterceptor).startIntercepting();
    const anchor = document.body.appendChild(document.createElement('a'));
    anchor.href = href;
    anchor.onclick = () => !isRouterLink;
    const click = new MouseEvent('click', { bubbles: true, cancelable: true });
    anchor.appendChild(document.createElement('img')).dispatchEvent(click);
    anchor.remove();
    expect([click.defaultPrevented, opened.length]).toEqual([true, times]);
  });
});

describe('a link', () => {
  const own = location.origin;

  // The text, followed by the results of `parseLink`, `attendeeLink` and `httpUrl`.
  it.each<[string, string | undefined, string, string | undefined]>([
    ['https://acme.com', 'https://acme.com/', 'https://acme.com', 'https://acme.com/'],
    [' acme.com ', 'https://acme.com/', 'https://acme.com', 'https://acme.com/'],
    [
      'linkedin.com/in/maya',
      'https://linkedin.com/in/maya',
      'https://linkedin.com/in/maya',
      'https://linkedin.com/in/maya',
    ],
    [
      'WWW.bücher.example:8080?a',
      'https://www.xn--bcher-kva.example:8080/?a',
      'https://WWW.bücher.example:8080?a',
      'https://www.xn--bcher-kva.example:8080/?a',
    ],
    ['//acme.com/a', 'https://acme.com/a', 'https://acme.com/a', 'https://acme.com/a'],
    ['maya.lind@acme.com', 'mailto:maya.lind@acme.com', 'mailto:maya.lind@acme.com', undefined],
    ['tel:+4420', 'tel:+4420', 'tel:+4420', undefined],
    ['/demo/people/4', `${own}/demo/people/4`, '/demo/people/4', `${own}/demo/people/4`],
    ['demo/people/4', `${own}/demo/people/4`, '', undefined],
    ['n.a.', `${own}/n.a.`, '', undefined],
    ['transit://route/4', 'transit://route/4', '', undefined],
    ['file:///etc/passwd', 'file:///etc/passwd', '', undefined],
    ['javascript:alert(1)//acme.com', undefined, '', undefined],
    [' Java\tscript:alert(1)', undefined, '', undefined],
    ['data:text/html,acme.com', undefined, '', undefined],
    ['http://[', undefined, '', undefined],
    ['', undefined, '', undefined],
  ])('%j is parsed for organisers, attendees and iframes', (text, organisers, attendees, frames) => {
    expect([parseLink(text)?.href, attendeeLink(text), httpUrl(text)]).toEqual([organisers, attendees, frames]);
  });
});

describe('cssUrl', () => {
  it('escapes a URL, so that it cannot add other CSS properties', () => {
    const { style } = document.createElement('div');
    style.cssText = `background-image: ${cssUrl('a\\");\ncolor: red; --x: url("b')}`;
    expect([...style]).toEqual(['background-image']);
  });
});
