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

test('an event opens by its address, and follows its organiser live', async ({ page, visit, demo }) => {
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
  // Rules for bare elements are meant for the organiser's texts, and do not reach the app's own lists and buttons.
  await expect(page.locator('.pv-menu-list').first()).toHaveCSS('list-style-type', 'none');
  await expect(page.locator('.sidebar__banner')).toHaveCSS('padding', '0px');
  await expect(page).toHaveURL(HOME);
});

test.describe('in a German browser', () => {
  test.use({ locale: 'de-AT' });

  test('the language is the browser’s, and changes live with the event’s', async ({ page, visit, demo, sandbox }) => {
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
    const answers = () => sandbox.traffic.requests(SETTINGS_REQUEST).map(({ status }) => status);
    await fastForwardUntil(page, (expectNow) => expectNow.poll(answers).toContain(500));
    await expect(page).toHaveURL('/demo/404');
    await expect(page.getByRole('button', { name: texts.ar })).toBeVisible();
  });
});

test.describe('in a browser without a language', () => {
  test.use({ locale: 'en-US@posix' });

  test('times are written in its default one', async ({ page, visit }) => {
    await visit('/demo/modules/2/agenda');
    await expect(page.getByText('Wednesday, June 10, 2026')).toBeVisible();
    await visit('/demo/modules/6/feed');
    await expect(page.getByText('13 minutes ago')).toBeVisible();
  });
});

test('the pages outside an event have nothing of its language or look', async ({ page, visit, demo, sandbox }) => {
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

test('an event code opens its event, which stays chosen until it fails', async ({ page, visit, sandbox }) => {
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

test('a failed start offers a retry until it works', async ({ page, visit, sandbox }) => {
  const endFault = sandbox.traffic.fail(SETTINGS_REQUEST);
  await visit('/demo');
  await expect(page).toHaveURL('/failed-to-load/demo');
  await expect(page).toHaveTitle('Failed to Load');
  await expect(page.getByText('App failed to load', { exact: true })).toHaveCount(1);
  await expectAccessible(page);

  const retry = page.getByRole('button', { name: 'RETRY' });
  // Stop the clock, and with it the page's automatic retries. The jump triggers one more, which ends with a request for
  // the settings. Once the request below has failed too, no retry is pending.
  const tries = () => sandbox.traffic.requests(SETTINGS_REQUEST).length;
  const triesBefore = tries();
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000);
  await expect.poll(tries).toBeGreaterThan(triesBefore);
  await page.evaluate((url) => fetch(url), `${sandbox.apiOrigin}/api/apps/demo/`);
  const sent: string[] = [];
  page.on('request', (request) => sent.push(new URL(request.url()).pathname));
  const release = sandbox.traffic.hold(SETTINGS_REQUEST);
  await retry.dblclick();
  await expect(retry).toBeDisabled();
  // Two tries are half a second apart.
  await page.clock.runFor(500);
  await expect.poll(() => sent.filter((path) => path === '/api/apps/demo/')).toHaveLength(1);
  release();
  await page.clock.resume();
  await expect(retry).toBeEnabled();

  endFault();
  await tryAgain(page, 'RETRY');
  await expect(page).toHaveURL(HOME);
  expect(sandbox.traffic.requests('/manifest.json')).toHaveLength(1);
});

test('what the server has refused is asked for again by a tap only', async ({ page, visit, demo, sandbox }) => {
  /** Does something, lets two minutes pass by the page's clock, and counts the requests since. */
  const countAfter = async (request: RegExp, act: () => Promise<unknown>) => {
    const before = sandbox.traffic.requests(request).length;
    await act();
    for (let second = 0; second < 120; second += 4) {
      await page.clock.fastForward(4000);
      // The server answers in between.
      await page.evaluate((url) => fetch(url), `${sandbox.apiOrigin}/api/apps/demo/global-banner/`);
    }
    return sandbox.traffic.requests(request).length - before;
  };

  // An event that fails at first, and then is closed.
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

  // A home that is not for everybody. The app leads there by itself once, and reads it again once it is listening.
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

test('whoever opens a page that is not for them is led home, each time', async ({ page, visit, sandbox }) => {
  const feed = `/modules/${MODULE_IDS.feed}/feed/`;
  const asked = () => sandbox.traffic.requests(feed).length;
  sandbox.traffic.fail(feed, { status: 403 });
  await visit(`/demo/modules/${MODULE_IDS.feed}/feed`, { as: CAST.maya });
  await waitForHomePage(page);
  const before = asked();
  await page.getByRole('link', { name: 'Activity Feed' }).click();
  await expect.poll(asked).toBeGreaterThan(before);
  await waitForHomePage(page);
});

for (const way of ['its code', 'Back'] as const) {
  test(`an event whose start was left opens at the next try by ${way}`, async ({ page, visit, sandbox }) => {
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

test('an event that did not open for a wrong configuration opens by itself once that is put right', async ({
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

test('whatever the server says during the start can be read and put away, and the start goes on', async ({
  page,
  visit,
  sandbox,
}) => {
  const putAway = () => page.getByRole('alertdialog').getByRole('button', { name: 'Ok' }).click();
  await visit('/sso?sso_token=spent');
  await putAway();
  await expect(page).toHaveURL('/sso/login');

  const refusal = { status: 400, body: { non_field_errors: ['Your account is being moved.'] } };
  sandbox.traffic.fail('GET /api/apps/demo/edit-profile/', refusal);
  await visit('/demo', { as: CAST.maya });
  await putAway();
  await expect(page).toHaveURL(HOME);

  sandbox.traffic.fail(SETTINGS_REQUEST, refusal);
  await visit('/demo');
  await putAway();
  await expect(page).toHaveURL('/failed-to-load/demo');
});

test('a notice from the start is still there when a slow first page comes', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail('GET /api/apps/private/edit-profile/', { status: 403 });
  const release = sandbox.fileTraffic.hold('/frame-');
  const visited = visit('/private', { as: CAST.maya });
  await expect(page).toHaveURL(/\/private/);
  // The app deletes the login on the 403.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('private-auth-info'))).toBeNull();
  await page.clock.fastForward(10_000);
  release();
  await visited;
  await expect(page.getByText('You do not have access to the selected resource.')).toBeVisible();
});

test('the splash stays until the page is there', async ({ page, visit, sandbox }) => {
  const release = sandbox.fileTraffic.hold('/frame-');
  const visited = visit('/demo');
  // This request is sent once the event is ready.
  await expect.poll(() => sandbox.traffic.requests('/peoplevisibility/')).toHaveLength(1);
  const splash = page.locator('#pv-splashscreen');
  await expect(splash).toBeVisible();
  release();
  await visited;
  await expect(splash).toBeHidden();
});

test('what goes on behind the pages starts late rather than never', async ({ visit, demo, sandbox }) => {
  sandbox.fileTraffic.fail('/later-', { status: 503, times: 2 });
  await visit('/demo/modules/2/agenda', { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('a menu whose code is lost says so, and opens once it has come', async ({ page, visit }) => {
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

test('the start goes on once its scripts have come through', async ({ page, visit }) => {
  for (const script of ['main', 'app']) {
    let tries = 0;
    await page.route(`**/${script}-*.js`, (route) => (++tries < 3 ? route.abort() : route.continue()));
  }
  await visit('/demo');
  await expect(page).toHaveURL(HOME);
});

test('a start whose code does not arrive can be retried, and goes on by itself', async ({
  page,
  visit,
  expectedErrors,
}) => {
  expectedErrors.push(/cannot be had/);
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
  test(`the browser’s ${way} starts a failed event again`, async ({ page, visit, sandbox }) => {
    const endFault = sandbox.traffic.fail(SETTINGS_REQUEST);
    await visit('/demo');
    await expect(page).toHaveURL('/failed-to-load/demo');
    endFault();
    await page[way]();
    await expect(page).toHaveURL(HOME);
  });
}

test('an address that leads nowhere shows the not-found page', async ({ page, visit }) => {
  for (const path of ['no-such-page/x', 'modules/login1/html', 'user', 'people', 'modules/1/no-such-type']) {
    await visit(`/demo/${path}`);
    await expect(homeButton(page)).toBeVisible();
  }
  // The last of these addresses lies below the home module. From there, too, the button leads home.
  await homeButton(page).click();
  await expect(page).toHaveURL(HOME);

  await visit('/demo/404');
  await expect(page).toHaveTitle('Not Found | Horizon Cities Summit');
  await expectAccessible(page);
  await homeButton(page).click();
  await expect(page).toHaveURL(HOME);
});

test('a module that cannot be opened says so, and never leaves a blank screen', async ({ page, visit, demo }) => {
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

test('without a home page, an event opens with the first page of its menu', async ({ page, visit, demo, sandbox }) => {
  // The first two entries of the menu have no page of their own: one is a link, and the other is hidden.
  Object.assign(findByIdOr404(modulesOf(demo), MODULE_IDS.directLink), { order: -1 });
  Object.assign(findByIdOr404(modulesOf(demo), MODULE_IDS.home), { is_visible: false });
  // Nor can everybody open the posters.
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

test('a direct link that leads back to itself is tried once, and as the home page gives way', async ({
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

test('a direct link runs its actions in place of opening a page', async ({ page, visit, demo }) => {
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
  // A page enters the app's history after 300 ms of quiet.
  await page.clock.runFor(300);
  await page.getByRole('link', { name: 'Opening Keynote' }).click();
  await expectActionsRun();
  // As from any entry of the menu, the page takes the place of the last one.
  await page.clock.runFor(300);
  await expect(page.getByRole('button', { name: 'Navigation Back' })).toBeHidden();
});

test('whoever has to log in for a direct link without a page of its own gets to the event’s', async ({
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

test('a notification’s link opens its target, or the event when it has none', async ({ page, visit }) => {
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

test('a move to another event that is abandoned half-way returns to the first', async ({ page, visit, sandbox }) => {
  await visit('/demo/404');
  await expect(page.locator('link[rel=manifest]')).toHaveAttribute('href', /apps\/demo\/manifest.json$/);

  sandbox.traffic.hold(/^GET \/api\/apps\/tabs\/$/);
  await navigateInApp(page, '/tabs');
  await expect(page.locator('link[rel=manifest]')).toHaveAttribute('href', /apps\/tabs\/manifest.json$/);
  await navigateInApp(page, HOME);

  await expect(page).toHaveTitle('Welcome | Horizon Cities Summit');
});

test('a start without its configuration is reported, less the token in the address, and can be repeated', async ({
  page,
  visit,
  expectedErrors,
}) => {
  // The error is logged by its class name, which the build has shortened.
  expectedErrors.push(/^[\w$]+$/);
  // The reporting address is a build setting, so it has to be in place before the app starts.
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

test('a start that gets no answer says so, and goes on by itself', async ({ page, visit }) => {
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
 * Runs in the page: whether the service worker has stored all that it fetches ahead. If the connection is lost before
 * that, the app goes on without the worker.
 */
async function hasAllThatIsPrefetched(): Promise<boolean> {
  const { assetGroups } = (await (await fetch('/ngsw.json')).json()) as {
    assetGroups: { installMode: string; urls: string[] }[];
  };
  const files = assetGroups.filter(({ installMode }) => installMode === 'prefetch').flatMap(({ urls }) => urls);
  const kept = await Promise.all(files.map((file) => caches.match(file)));
  return files.includes('/assets/lottie-animations/warning.json') && kept.every(Boolean);
}

test.describe('with its service worker', () => {
  test.use({ serviceWorkers: 'allow' });

  test('the app keeps its files, never an answer, and offers a new build', async ({ page, context, visit }) => {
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

  test('the app opens without a connection, also on a full device, and starts once it is back', async ({
    page,
    context,
    visit,
    sandbox,
    expectedErrors,
  }) => {
    expectedErrors.push(/^[\w$]+$/);
    await visit('/demo/404');
    await expect.poll(() => page.evaluate(hasAllThatIsPrefetched), { timeout: 45_000 }).toBe(true);
    const devTools = await openCdpSession(page);
    await devTools.send('Storage.overrideQuotaForOrigin', { origin: sandbox.origin, quotaSize: 1 });

    await context.setOffline(true);
    // A file that could still not be stored would keep the running worker from handing out any page.
    await devTools.send('ServiceWorker.enable');
    await devTools.send('ServiceWorker.stopAllWorkers');
    await page.reload();
    await expect(page.getByRole('heading', { name: 'You are currently offline' })).toBeVisible();
    await expect(page.getByRole('button', { name: 'Try again' })).toBeEnabled();
    await context.setOffline(false);
    await fastForwardUntil(page, (expectNow) => expectNow(homeButton(page)).toBeVisible());
  });
});
