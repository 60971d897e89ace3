import type { Page } from '@playwright/test';
import { directLinksOf } from '@sandbox/features/event/direct-links';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { modulesOf } from '@sandbox/platform/modules';
import { settingsOf } from '@sandbox/platform/settings';
import { openCdpSession } from '../support/chromium-tools';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { logIn } from '../support/login-steps';
import { navigateInApp, waitForHomePage } from '../support/navigation';
import { tryAgain } from '../support/try-again';

const HOME = `/demo/modules/${MODULE_IDS.home}/html`;
const SETTINGS_REQUEST = /^GET \/api\/apps\/demo\/$/;

const homeButton = (page: Page) => page.getByRole('button', { name: 'Take me home' });

test('an event opens at its URL, and shows the organiser’s changes live', async ({ page, visit, demo }) => {
  await visit('/demo');
  await expect(page).toHaveURL(HOME);
  await expect(page).toHaveTitle('Welcome | Horizon Cities Summit');
  await expect(page.getByRole('progressbar', { name: 'Loading' })).toBeHidden();
  await waitForSubscribers(demo);
  const settings = settingsOf(demo);

  settings.name = 'Horizon Cities Week';
  demo.publish('app.update');
  await fastForwardUntil(page, (expectNow) => expectNow(page).toHaveTitle('Welcome | Horizon Cities Week'));

  const css =
    '.pv-module-1 { display: grid; --pv-link-color: rgb(1, 2, 3) } ul { list-style: disc } button { padding: 30px }';
  Object.assign(settings.theme, { background_color: '#fff7ed', app_css: css });
  demo.publish('apptheme.update');
  await fastForwardUntil(page, (expectNow) =>
    expectNow(page.locator('body')).toHaveCSS('background-color', 'rgb(255, 247, 237)'),
  );
  await expect(page.locator('.pv-module-1')).toHaveCSS('display', 'grid');
  await expect(page.getByRole('link', { name: 'Write to the help desk' })).toHaveCSS('color', 'rgb(1, 2, 3)');
  // The organiser's CSS rules for plain elements, such as `ul`, must not change the app's own lists and buttons.
  await expect(page.locator('.pv-menu-list').first()).toHaveCSS('list-style-type', 'none');
  await expect(page.locator('.sidebar__banner')).toHaveCSS('padding', '0px');
  await expect(page).toHaveURL(HOME);
});

test.describe('in a German browser', () => {
  test.use({ locale: 'de-AT' });

  test('the app uses the browser’s language, and switches live if the event no longer offers it', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const texts = { de: 'Zur Startseite', ar: 'إلى الصفحة الرئيسية' };
    for (const [code, text] of Object.entries(texts)) {
      await page.route(`**/i18n/${code}.json*`, (route) => route.fulfill({ json: { ERR0R_404_BUTTON: text } }));
    }
    await visit('/demo/404');
    await expect(page.getByRole('button', { name: texts.de })).toBeVisible();
    await expect(page.getByRole('heading', { name: 'Something has gone wrong' })).toBeVisible();
    await waitForSubscribers(demo);

    settingsOf(demo).languages = [{ language_code: 'ar', title: 'العربية' }];
    demo.publish('app.update');
    await fastForwardUntil(page, (expectNow) => expectNow(page.getByRole('button', { name: texts.ar })).toBeVisible());
    await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
    await expect(page.locator('html')).toHaveAttribute('lang', 'ar');

    sandbox.traffic.fail(SETTINGS_REQUEST, { times: 1 });
    demo.publish('app.update');
    const statuses = () => sandbox.traffic.requests(SETTINGS_REQUEST).map(({ status }) => status);
    await fastForwardUntil(page, (expectNow) => expectNow.poll(statuses).toContain(500));
    await expect(page).toHaveURL('/demo/404');
    await expect(page.getByRole('button', { name: texts.ar })).toBeVisible();
  });
});

test.describe('in a browser whose language tag is invalid', () => {
  test.use({ locale: 'en-US@posix' });

  test('dates and times are shown in the browser’s default language', async ({ page, visit }) => {
    await visit('/demo/modules/2/agenda');
    await expect(page.getByText('Wednesday, June 10, 2026')).toBeVisible();
    await visit('/demo/modules/6/feed');
    await expect(page.getByText('13 minutes ago')).toBeVisible();
  });
});

test('after an event has been open, pages outside the event don’t use its language and styles', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const body = page.locator('body');
  settingsOf(demo).languages = [{ language_code: 'ar', title: 'العربية' }];
  settingsOf(demo).theme.app_css = 'body { word-spacing: 1px }';
  await visit('/');
  await page.getByRole('textbox', { name: 'Enter Event Code' }).fill('demo');
  await page.getByRole('button', { name: 'Enter', exact: true }).click();
  await expect(page).toHaveURL(HOME);
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');

  await page.goBack();
  await expect(page).toHaveURL('/container');
  await expect(page).toHaveTitle('Container');
  await expect(page.locator('html')).toHaveAttribute('dir', 'ltr');
  await expect(body).toHaveCSS('word-spacing', '0px');
  await page.goForward();
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(body).toHaveCSS('word-spacing', '1px');

  sandbox.traffic.fail(/^GET \/api\/apps\/tabs\/$/);
  await navigateInApp(page, '/tabs');
  await expect(page).toHaveURL('/failed-to-load/tabs');
  await expect(page).toHaveTitle('Failed to Load');
  await expect(body).toHaveCSS('word-spacing', '0px');
});

test('an event code opens its event, and so does the next visit, until the event fails to load', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/');
  await expect(page).toHaveTitle('Container');
  const code = page.getByRole('textbox', { name: 'Enter Event Code' });
  const enter = page.getByRole('button', { name: 'Enter', exact: true });

  for (const text of ['ab', '1abc', 'ab-c', 'a'.repeat(21)]) {
    await code.fill(text);
    await expect(enter).toBeDisabled();
  }
  await code.fill('NoSuch1');
  await expectAccessible(page);
  await enter.click();
  await expect(page.getByText('Event not found. Check your shortcode and try again.')).toBeVisible();
  await page.getByRole('button', { name: 'Ok' }).click();
  await expect(code).toBeFocused();
  await expect(code).toHaveValue('nosuch1');

  await code.fill(' De mo');
  await code.press('Enter');
  await expect(page).toHaveURL(HOME);
  await visit('/');
  await expect(page).toHaveURL(HOME);

  sandbox.traffic.fail(SETTINGS_REQUEST);
  await visit('/');
  await expect(page.getByRole('heading', { name: 'Unfortunately, the app failed to load' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'RETRY' })).toBeHidden();
  await page.getByRole('button', { name: 'Enter New Event Code' }).click();
  await expect(code).toBeVisible();
});

test('a failed start offers "RETRY" until the event opens', async ({ page, visit, sandbox }) => {
  const endFault = sandbox.traffic.fail(SETTINGS_REQUEST);
  await visit('/demo');
  await expect(page).toHaveURL('/failed-to-load/demo');
  await expect(page).toHaveTitle('Failed to Load');
  await expect(page.getByText('App failed to load', { exact: true })).toHaveCount(1);
  await expectAccessible(page);

  const retry = page.getByRole('button', { name: 'RETRY' });
  // Pause the clock to stop the automatic retries. `pauseAt` first moves the clock on, which triggers a last retry.
  // Wait until the server has received this retry. The `fetch` then gives the server time to respond.
  const attempts = () => sandbox.traffic.requests(SETTINGS_REQUEST).length;
  const attemptsBefore = attempts();
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000);
  await expect.poll(attempts).toBeGreaterThan(attemptsBefore);
  await page.evaluate((url) => fetch(url), `${sandbox.apiOrigin}/api/apps/demo/`);
  const sentPaths: string[] = [];
  page.on('request', (request) => sentPaths.push(new URL(request.url()).pathname));
  const release = sandbox.traffic.hold(SETTINGS_REQUEST);
  await retry.dblclick();
  await expect(retry).toBeDisabled();
  // Run the clock for half a second, the delay between two retries. If the double click caused two retries, the app
  // would send the second one now.
  await page.clock.runFor(500);
  await expect.poll(() => sentPaths.filter((path) => path === '/api/apps/demo/')).toHaveLength(1);
  release();
  await page.clock.resume();
  await expect(retry).toBeEnabled();

  endFault();
  await tryAgain(page, 'RETRY');
  await expect(page).toHaveURL(HOME);
  expect(sandbox.traffic.requests('/manifest.json')).toHaveLength(1);
});

test('a request that the server has rejected is sent again only if the user taps "RETRY"', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  /** Runs `act`, moves the page's clock on by two minutes, and returns the number of matching requests in that time. */
  const countAfter = async (request: RegExp, act: () => Promise<unknown>) => {
    const earlierCount = sandbox.traffic.requests(request).length;
    await act();
    for (let second = 0; second < 120; second += 4) {
      await page.clock.fastForward(4000);
      // Wait for a response, which gives the server time to respond to the earlier requests.
      await page.evaluate((url) => fetch(url), `${sandbox.apiOrigin}/api/apps/demo/global-banner/`);
    }
    return sandbox.traffic.requests(request).length - earlierCount;
  };

  // The request for the event's settings fails with a 500 first, and then with a 404.
  sandbox.traffic.fail(SETTINGS_REQUEST, { times: 1 });
  const reopen = sandbox.traffic.fail(SETTINGS_REQUEST, { status: 404 });
  await visit('/demo');
  await expect(page).toHaveURL('/failed-to-load/demo');
  await expect(async () => {
    await page.clock.fastForward(5000);
    expect(sandbox.traffic.requests(SETTINGS_REQUEST).at(-1)?.status).toBe(404);
  }).toPass();
  expect(await countAfter(SETTINGS_REQUEST, () => Promise.resolve())).toBe(0);
  expect(await countAfter(SETTINGS_REQUEST, () => page.getByRole('button', { name: 'RETRY' }).click())).toBe(1);
  reopen();

  // Select a home page to which the user has no access. The app requests the page when it redirects there, and again
  // after joining the event's channel.
  findByIdOr404(directLinksOf(demo), MODULE_IDS.directLink).actions = [{ id: 1, action: 'OPEN_COMPANY', value: '1' }];
  for (const [id, request] of [
    [MODULE_IDS.home, /\/modules\/1\/html\//],
    [MODULE_IDS.directLink, /\/companies\/1\//],
  ] as const) {
    settingsOf(demo).homepage = { id };
    sandbox.traffic.fail(request, { status: 403 });
    const open = async () => {
      await visit('/demo');
      await expect(page.getByText('You do not have access to the selected resource.').first()).toBeVisible();
    };
    expect(await countAfter(request, open)).toBeLessThan(6);
  }
});

test('opening a page to which the user has no access redirects to the home page, each time', async ({
  page,
  visit,
  sandbox,
}) => {
  const feed = `/modules/${MODULE_IDS.feed}/feed/`;
  const requestCount = () => sandbox.traffic.requests(feed).length;
  sandbox.traffic.fail(feed, { status: 403 });
  await visit(`/demo/modules/${MODULE_IDS.feed}/feed`, { as: CAST.maya });
  await waitForHomePage(page);
  const earlierCount = requestCount();
  await page.getByRole('link', { name: 'Activity Feed' }).click();
  await expect.poll(requestCount).toBeGreaterThan(earlierCount);
  await waitForHomePage(page);
});

for (const way of ['its code', 'Back'] as const) {
  test(`a user who left an event while it was starting can open it again with ${way}`, async ({
    page,
    visit,
    sandbox,
  }) => {
    const release = sandbox.traffic.hold(SETTINGS_REQUEST);
    await visit('/failed-to-load/demo', { storage: { 'pv-container-new': JSON.stringify({ $$_: 'demo' }) } });
    await expect.poll(() => sandbox.traffic.requests(SETTINGS_REQUEST)).toHaveLength(1);
    await page.getByRole('button').click();
    await expect(page).toHaveURL('/container');
    release();
    if (way === 'Back') {
      await page.goBack();
      await expect(page).toHaveURL('/failed-to-load/demo');
      await page.clock.fastForward(10_000);
    } else {
      await page.getByRole('textbox', { name: 'Enter Event Code' }).fill('demo');
      await page.getByRole('button', { name: 'Enter' }).click();
    }
    await waitForHomePage(page);
  });
}

test('an event that failed due to a wrong configuration opens automatically once the configuration is correct', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/CORS policy/);
  const { API_URL } = sandbox.config;
  sandbox.config.API_URL = `${sandbox.apiOrigin}/placeholder/`;
  await visit('/demo');
  await expect(page).toHaveURL('/failed-to-load/demo');
  sandbox.config.API_URL = API_URL;
  await expect(async () => {
    await page.clock.fastForward(5000);
    await expect(page).toHaveURL(HOME, { timeout: 1000 });
  }).toPass();
});

test('the start continues after the user has closed an error message from the server', async ({
  page,
  visit,
  sandbox,
}) => {
  const closeMessage = () => page.getByRole('alertdialog').getByRole('button', { name: 'Ok' }).click();
  await visit('/sso?sso_token=spent');
  await closeMessage();
  await expect(page).toHaveURL('/sso/login');

  const rejection = { status: 400, body: { non_field_errors: ['Your account is being moved.'] } };
  sandbox.traffic.fail('GET /api/apps/demo/edit-profile/', rejection);
  await visit('/demo', { as: CAST.maya });
  await closeMessage();
  await expect(page).toHaveURL(HOME);

  sandbox.traffic.fail(SETTINGS_REQUEST, rejection);
  await visit('/demo');
  await closeMessage();
  await expect(page).toHaveURL('/failed-to-load/demo');
});

test('an error notification from the start is still visible when a slow first page appears', async ({
  page,
  visit,
  sandbox,
}) => {
  sandbox.traffic.fail('GET /api/apps/private/edit-profile/', { status: 403 });
  const release = sandbox.fileTraffic.hold('/frame-');
  const visited = visit('/private', { as: CAST.maya });
  await expect(page).toHaveURL(/\/private/);
  // Wait until the app has received the 403, after which it deletes the stored credentials.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('private-auth-info'))).toBeNull();
  await page.clock.fastForward(10_000);
  release();
  await visited;
  await expect(page.getByText('You do not have access to the selected resource.')).toBeVisible();
});

test('the splash screen stays until the first page is drawn', async ({ page, visit, sandbox }) => {
  const release = sandbox.fileTraffic.hold('/frame-');
  const visited = visit('/demo');
  // Wait for a request that the app sends as soon as it has been initialised for the event.
  await expect.poll(() => sandbox.traffic.requests('/peoplevisibility/')).toHaveLength(1);
  const splash = page.locator('#pv-splashscreen');
  await expect(splash).toBeVisible();
  release();
  await visited;
  await expect(splash).toBeHidden();
});

test('the realtime connection starts even if the deferred code fails to load twice', async ({
  visit,
  demo,
  sandbox,
}) => {
  sandbox.fileTraffic.fail('/later-', { status: 503, times: 2 });
  await visit('/demo/modules/2/agenda', { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('a menu whose code fails to load shows an error, and opens on a later tap', async ({ page, visit }) => {
    await page.route('**/later-*.js', (route) => route.abort());
    await visit('/demo');
    const menuButton = page.getByRole('button', { name: 'Navigation Menu' });
    await menuButton.click();
    await expect(page.getByText('Something went wrong')).toBeVisible();

    await page.unrouteAll({ behavior: 'wait' });
    await menuButton.click();
    await expect(page.getByRole('navigation', { name: 'Main Navigation' })).toBeVisible();
  });
});

test('the app starts although its two start-up scripts fail to load twice', async ({ page, visit }) => {
  for (const script of ['main', 'app']) {
    let attempts = 0;
    await page.route(`**/${script}-*.js`, (route) => (++attempts < 3 ? route.abort() : route.continue()));
  }
  await visit('/demo');
  await expect(page).toHaveURL(HOME);
});

test('a start without the layout’s code offers "RETRY", and continues once the code is available', async ({
  page,
  visit,
  expectedErrors,
}) => {
  expectedErrors.push(/The script .* failed to load/);
  await page.route('**/frame-*.js', (route) => route.abort());
  await visit('/demo');
  await expect(page).toHaveURL('/failed-to-load/demo');
  const retry = page.getByRole('button', { name: 'RETRY' });
  await retry.click();
  await expect(retry).toBeDisabled();
  await expect(retry).toBeEnabled();

  await page.unrouteAll({ behavior: 'wait' });
  await expect(async () => {
    await page.clock.fastForward(5000);
    await expect(page).toHaveURL(HOME, { timeout: 1000 });
  }).toPass();
});

for (const way of ['reload', 'goBack'] as const) {
  test(`the browser’s ${way} opens an event that failed to load`, async ({ page, visit, sandbox }) => {
    const endFault = sandbox.traffic.fail(SETTINGS_REQUEST);
    await visit('/demo');
    await expect(page).toHaveURL('/failed-to-load/demo');
    endFault();
    await page[way]();
    await expect(page).toHaveURL(HOME);
  });
}

test('an unknown URL shows the not-found page, whose button opens the home page', async ({ page, visit }) => {
  for (const path of ['no-such-page/x', 'modules/login1/html', 'user', 'people', 'modules/1/no-such-type']) {
    await visit(`/demo/${path}`);
    await expect(homeButton(page)).toBeVisible();
  }
  // The last of these paths is within the home module. From there, too, the button must open the home page.
  await homeButton(page).click();
  await expect(page).toHaveURL(HOME);

  await visit('/demo/404');
  await expect(page).toHaveTitle('Not Found | Horizon Cities Summit');
  await expectAccessible(page);
  await homeButton(page).click();
  await expect(page).toHaveURL(HOME);
});

test('a module that can’t be opened shows a message, and never a blank page', async ({ page, visit, demo }) => {
  const toast = page.getByText('Selected module is currently unavailable.');
  await visit('/demo/modules/999');
  await expect(toast).toBeVisible();
  await expect(page).toHaveURL(HOME);

  Object.assign(findByIdOr404(modulesOf(demo), MODULE_IDS.agenda), { name: 'Holograms', type: 'hologram' });
  await visit('/demo/404');
  await page.getByRole('link', { name: 'Holograms' }).click();
  await expect(toast).toBeVisible();
  await expect(page).toHaveURL('/demo/404');
});

test('an event without a home page opens the first page of its menu', async ({ page, visit, demo, sandbox }) => {
  // The first two entries of the menu have no page. The first entry is a link, and the second is hidden.
  Object.assign(findByIdOr404(modulesOf(demo), MODULE_IDS.directLink), { order: -1 });
  Object.assign(findByIdOr404(modulesOf(demo), MODULE_IDS.home), { is_visible: false });
  // The posters can't be the home page either, because they are an experimental feature.
  for (const homepage of [null, { id: 999 }, { id: MODULE_IDS.abstracts }]) {
    settingsOf(demo).homepage = homepage;
    const release = sandbox.traffic.hold(/^GET \/api\/apps\/demo\/modules\/$/);
    await visit('/demo');
    await expect(page.getByRole('main').getByRole('progressbar')).toBeVisible();
    release();
    await expect(page.getByRole('heading', { name: 'Wednesday, 10 June' })).toBeVisible();
    await expect(page).toHaveURL(/modules\/2\/agenda/);
    await expect(page.locator('pv-notification')).toHaveCount(0);

    await visit('/demo/404');
    await homeButton(page).click();
    await expect(page).toHaveURL(/modules\/2\/agenda/);
  }

  settingsOf(demo).homepage = null;
  modulesOf(demo).length = 0;
  await visit('/demo');
  await expect(page.getByText("We couldn't find any data to display")).toBeVisible();
});

test('a direct link that opens itself runs only once, and then shows a message or the first page of the menu', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const link = MODULE_IDS.directLink;
  findByIdOr404(directLinksOf(demo), link).actions = [{ id: 1, action: 'OPEN_MODULE', value: String(link) }];
  settingsOf(demo).homepage = { id: link };
  await visit('/demo');
  await expect(page).toHaveURL(HOME);

  await page.getByRole('link', { name: 'Opening Keynote' }).click();
  await expect(page.getByText('Selected module is currently unavailable.')).toBeVisible();
  await expect(page).toHaveURL(HOME);
  expect(sandbox.traffic.requests('/module-types/directlink/')).toHaveLength(2);
});

test('a direct link runs its actions instead of opening a page of its own', async ({ page, visit, demo }) => {
  findByIdOr404(directLinksOf(demo), MODULE_IDS.directLink).actions = [
    { id: 1, action: 'OPEN_MODULE', value: String(MODULE_IDS.agenda) },
    { id: 2, action: 'OPEN_DIALOG', value: 'The keynote has moved to the Main Hall.' },
  ];
  const expectActionsRun = async () => {
    await expect(page.getByText('The keynote has moved to the Main Hall.')).toBeVisible();
    await page.getByRole('alertdialog').getByRole('button', { name: 'close' }).click();
    await expect(page).toHaveURL(/modules\/2\/agenda\/list/);
  };

  await visit(`/demo/modules/${MODULE_IDS.directLink}`);
  await expectActionsRun();

  await visit('/demo/404');
  await expect(homeButton(page)).toBeVisible();
  // Wait until the app has added the page to its history, 300 ms after the last navigation.
  await page.clock.runFor(300);
  await page.getByRole('link', { name: 'Opening Keynote' }).click();
  await expectActionsRun();
  // In the app's history, a page that is opened from the menu replaces the last page. So there is no page to go back
  // to.
  await page.clock.runFor(300);
  await expect(page.getByRole('button', { name: 'Navigation Back' })).toBeHidden();
});

test('a direct link that only opens a dialog shows it over the home page after the login', async ({
  page,
  visit,
  demo,
}) => {
  settingsOf(demo).privacy = 'private';
  const notice = 'The keynote has moved to the Main Hall.';
  findByIdOr404(directLinksOf(demo), MODULE_IDS.directLink).actions = [{ id: 1, action: 'OPEN_DIALOG', value: notice }];
  await visit(`/demo/modules/${MODULE_IDS.directLink}`);
  await logIn(page, CAST.maya.email);
  await expect(page.getByText(notice)).toBeVisible();
  await expect(page).toHaveURL(HOME);
});

test('a notification’s link opens its target, or the home page if it has none', async ({ page, visit }) => {
  await page.route('**/me/notifications/7/deeplink/', (route) =>
    route.fulfill({ json: { deeplink: `${HOME}?from=a+b?&day=1&day=2` } }),
  );
  await page.route('**/me/notifications/8/deeplink/', (route) => route.fulfill({ status: 404, json: {} }));

  await visit('/demo/deeplink-notification/7');
  await expect(page).toHaveURL('/demo/login');
  await visit('/demo/deeplink-notification/7', { as: CAST.maya });
  await expect(page).toHaveURL(`${HOME}?from=a%20b%3F&day=2`);
  await visit('/demo/deeplink-notification/8');
  await expect(page).toHaveURL(HOME);
});

test('a user who leaves an event while it is loading can return to the previous event', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/404');
  await expect(page.locator('link[rel=manifest]')).toHaveAttribute('href', /apps\/demo\/manifest.json$/);

  sandbox.traffic.hold(/^GET \/api\/apps\/tabs\/$/);
  await navigateInApp(page, '/tabs');
  await expect(page.locator('link[rel=manifest]')).toHaveAttribute('href', /apps\/tabs\/manifest.json$/);
  await navigateInApp(page, HOME);

  await expect(page).toHaveTitle('Welcome | Horizon Cities Summit');
});

test('a start without configuration is reported without the URL’s token, and "Try again" restarts it', async ({
  page,
  visit,
  expectedErrors,
}) => {
  // The app logs only the error's class name, which the build has minified.
  expectedErrors.push(/^[\w$]+$/);
  // The error-reporting URL is a build setting, so it must be set before the app starts.
  await page.addInitScript(() =>
    Object.defineProperty(window, 'CONFIG', {
      set: (config: object) => Object.assign(config, { errorReportingDsn: `http://key@${location.host}/1` }),
    }),
  );
  const reports: string[] = [];
  await page.route('**/api/1/envelope/**', (route) => {
    reports.push(route.request().postData() ?? '');
    return route.fulfill({ json: {} });
  });
  await page.route('**/appConfig.json*', (route) => route.fulfill({ status: 404 }));

  await visit('/demo?sso_token=secret');

  await expect.poll(() => reports.filter((report) => report.includes('"exception"'))).toHaveLength(1);
  expect(reports.join()).toContain('"environment":"pelvaro-sandbox"');
  expect(reports.join()).not.toContain('secret');

  await expect(page.getByRole('heading', { name: 'Unfortunately, the app failed to load' })).toBeVisible();
  await expectAccessible(page);
  await page.unroute('**/appConfig.json*');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText('This sign-in has expired.')).toBeVisible();
});

test('a start that gets no response shows a notice, and continues automatically', async ({ page, visit }) => {
  await page.route('**/appConfig.json*', () => undefined);
  await visit('/demo/404');
  await expect(async () => {
    await page.clock.fastForward(20_000);
    const notice = page.getByRole('heading', { name: 'This is taking a bit longer than usual' });
    await expect(notice).toBeVisible({ timeout: 1000 });
  }).toPass();
  await page.unroute('**/appConfig.json*');
  await expect(async () => {
    await page.clock.fastForward(15_000);
    await expect(homeButton(page)).toBeVisible({ timeout: 3000 });
  }).toPass();
});

/**
 * Runs in the page: returns whether the service worker has cached all files that it prefetches. If the connection is
 * lost before that, the app continues without the worker.
 */
async function hasCachedAllPrefetchedFiles(): Promise<boolean> {
  const { assetGroups } = (await (await fetch('/ngsw.json')).json()) as {
    assetGroups: { installMode: string; urls: string[] }[];
  };
  const files = assetGroups.filter(({ installMode }) => installMode === 'prefetch').flatMap(({ urls }) => urls);
  const cachedResponses = await Promise.all(files.map((file) => caches.match(file)));
  return files.includes('/assets/lottie-animations/warning.json') && cachedResponses.every(Boolean);
}

test.describe('with its service worker', () => {
  test.use({ serviceWorkers: 'allow' });

  test('the app caches its files but no API responses, and offers an update to a new build', async ({
    page,
    context,
    visit,
  }) => {
    const cachedPaths = () =>
      page.evaluate(async () => {
        const stores = await Promise.all((await caches.keys()).map((name) => caches.open(name)));
        const requests = await Promise.all(stores.map((store) => store.keys()));
        return requests.flat().map(({ url }) => new URL(url).pathname);
      });
    await visit('/demo');
    await expect.poll(cachedPaths, { timeout: 45_000 }).toContain('/index.html');

    await context.route('**/ngsw.json*', async (route) => {
      const manifest = (await (await route.fetch()).json()) as object;
      await route.fulfill({ json: { ...manifest, appData: { build: 'next' } } });
    });
    expect((await page.reload())?.fromServiceWorker()).toBe(true);
    await expect(page.getByText('New update available!')).toBeVisible({ timeout: 45_000 });

    const paths = await cachedPaths();
    expect(paths).toContainEqual(expect.stringMatching(/^\/chunk-/));
    expect(paths.filter((path) => /^\/api\/|appConfig/.test(path))).toEqual([]);

    await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Update', exact: true }).click()]);
    await expect(page).toHaveTitle('Welcome | Horizon Cities Summit');
    await expect(page.getByText('New update available!')).toBeHidden();
  });

  test('the app opens offline, even on a full device, and starts once the connection is back', async ({
    page,
    context,
    visit,
    sandbox,
    expectedErrors,
  }) => {
    expectedErrors.push(/^[\w$]+$/);
    await visit('/demo/404');
    await expect.poll(() => page.evaluate(hasCachedAllPrefetchedFiles), { timeout: 45_000 }).toBe(true);
    const devTools = await openCdpSession(page);
    await devTools.send('Storage.overrideQuotaForOrigin', { origin: sandbox.origin, quotaSize: 1 });

    await context.setOffline(true);
    // Restart the worker. If a file were still uncached, the running worker would fail to store it on the full device,
    // and then serve no page.
    await devTools.send('ServiceWorker.enable');
    await devTools.send('ServiceWorker.stopAllWorkers');
    await page.reload();
    await expect(page.getByRole('heading', { name: 'You are currently offline' })).toBeVisible();
    await expect(page.getByRole('button', { name: 'Try again' })).toBeEnabled();
    await context.setOffline(false);
    await fastForwardUntil(page, (expectNow) => expectNow(homeButton(page)).toBeVisible());
  });
});
