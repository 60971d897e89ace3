import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { expect, test } from '../support/journey';
import { navigateInApp } from '../support/navigation';
import { tryAgain } from '../support/try-again';

const HOME = /\/demo\/modules\/1\/html$/;
const MODULES = 'GET /api/apps/demo/modules/';
const REFRESH = '/refresh-token/';

const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);

test('requests name the language, device, event and login, but other events don’t get the login’s token', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo', { as: CAST.maya, storage: { 'language-demo': '{"$$_":"en"}' } });
  await expect(page).toHaveURL(HOME);
  const { headers } = sandbox.traffic.requests(MODULES)[0] ?? {};
  expect(headers).toMatchObject({
    'accept-language': 'en',
    'x-pv-app-entry-point': 'demo',
    authorization: expect.stringMatching(/^Token \S+$/),
  });
  expect(await stored(page, 'device-id')).toBe(`{"$$_":"${headers?.['x-pv-device-id']}"}`);

  await page.evaluate(() => {
    document.body.appendChild(Object.assign(document.createElement('a'), { href: '/tabs' })).click();
    document.body.lastElementChild?.remove();
  });
  await expect(page).toHaveURL(/\/tabs\/modules\//);
  expect(sandbox.traffic.requests('/apps/tabs/').filter((request) => request.headers['authorization'])).toEqual([]);
});

test('a login is sent only to the server that issued it', async ({ page, visit, sandbox }) => {
  const ownApiUrl = `${sandbox.apiOrigin}/own/api/`;
  const sent: { url: string; authorization: string | undefined }[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/api/apps/private/'))
      sent.push({ url: request.url(), authorization: request.headers()['authorization'] });
  });
  await page.route(`${ownApiUrl}**`, (route) => route.continue({ url: route.request().url().replace('/own/', '/') }));
  const config = '**/private/assets/data/appConfig.json*';
  await page.route(config, (route) => route.fulfill({ json: { ...sandbox.config, API_URL: ownApiUrl } }));
  await visit('/demo');
  await expect(page).toHaveURL(HOME);

  // Earlier versions of the app stored credentials without the server's URL. These credentials must still work.
  await visit('/private', { as: CAST.maya });
  await expect.poll(() => stored(page, 'private-auth-info')).toContain(ownApiUrl);
  await page.reload();
  await expect(page).toHaveURL(/\/private\/modules\//);
  expect(sent.filter(({ url }) => !url.startsWith(ownApiUrl))).toEqual([]);

  await page.unroute(config);
  sent.length = 0;
  await page.reload();
  await expect(page).toHaveURL('/private/login');
  expect(sent.filter(({ url, authorization }) => authorization && !url.startsWith(ownApiUrl))).toEqual([]);
});

test('requests that are rejected simultaneously share one token refresh, and a reload needs no other refresh', async ({
  page,
  visit,
  sandbox,
}) => {
  const afterStart = /^GET \/api\/apps\/demo\/(?!edit-profile)./;
  const release = sandbox.traffic.hold(afterStart);
  await visit('/demo', { as: CAST.maya });
  await expect.poll(() => sandbox.traffic.requests(afterStart).length).toBeGreaterThanOrEqual(3);
  sandbox.logins.expireTokens();
  release();
  await expect(page).toHaveURL(HOME);
  expect(sandbox.traffic.requests().filter(({ status }) => status === 401).length).toBeGreaterThanOrEqual(3);

  await page.reload();
  await expect.poll(() => sandbox.traffic.requests('/edit-profile/').map(({ status }) => status)).toEqual([200, 200]);
  expect(sandbox.traffic.requests(REFRESH)).toHaveLength(1);
});

for (const [status, message] of [
  [401, 'Your current session has expired.'],
  [403, 'Your session is no longer valid'],
] as const) {
  test(`a token refresh rejected with ${status} ends the login and shows a message`, async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit('/demo', { as: CAST.maya });
    await expect(page).toHaveURL(HOME);
    // Leave the current page first. Otherwise, one of its requests might log the user out, and the message about this
    // would appear there.
    await page.goto('about:blank');
    sandbox.logins.expireTokens();
    sandbox.traffic.fail(REFRESH, { status });
    await visit('/demo');

    await expect(page).toHaveURL(/\/demo\/login$/);
    await expect(page.getByText(message)).toBeVisible();
    expect(await stored(page, 'demo-auth-info')).toBeNull();
  });
}

test('requests of a page that are rejected with the same message open only one dialog', async ({ page, visit }) => {
  const rejection = { status: 400, json: { non_field_errors: ['The list opens tomorrow.'] } };
  await page.route(/\/api\/.*(modules\/\d\/people|peoples\/table)/, (route) => route.fulfill(rejection));
  await visit('/demo', { as: CAST.maya });

  for (const name of ['Speakers', 'Attendees']) {
    await page.getByRole('link', { name, exact: true }).click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Ok' }).click();
    await expect(page.locator('ion-alert')).toHaveCount(0);
    await expect(page.getByRole('main').locator('pv-no-data')).toBeVisible();
  }
});

test('a request is retried while the server responds that it is busy', async ({ page, visit, sandbox }) => {
  const settings = /^GET \/api\/apps\/demo\/$/;
  sandbox.traffic.fail(settings, { status: 429, times: 1 });
  sandbox.traffic.fail(settings, { status: 503, times: 1 });
  await visit('/demo');
  await expect(page).toHaveURL(HOME);
  expect(sandbox.traffic.requests(settings).map(({ status }) => status)).toEqual([429, 503, 200]);
});

test('retries to a busy server get rarer, and "Try again" sends a request immediately', async ({
  page,
  visit,
  sandbox,
}) => {
  test.slow();
  const endFault = sandbox.traffic.fail(/^GET \/api\/apps\/demo\/./, { status: 429 });
  /** Moves the page's clock on by a minute, and returns the number of requests to each URL in that time. */
  const countAMinute = async () => {
    const earlierCount = sandbox.traffic.requests().length;
    for (let second = 0; second < 60; second += 2) {
      await page.clock.fastForward(2000);
      // Wait for a response, which gives the server time to respond to the earlier requests.
      await page.evaluate(() => fetch('/assets/data/appConfig.json'));
    }
    const counts = new Map<string, number>();
    for (const { url } of sandbox.traffic.requests().slice(earlierCount)) counts.set(url, (counts.get(url) ?? 0) + 1);
    return counts;
  };
  const tooOften = (counts: Map<string, number>, limit: number) => [...counts].filter(([, count]) => count > limit);

  await visit('/demo/modules/13/document');
  await expect(page).toHaveURL(/document/);
  expect(tooOften(await countAMinute(), 8)).toEqual([]);
  await countAMinute();
  for (let minute = 3; minute <= 5; minute++) expect(tooOften(await countAMinute(), 1)).toEqual([]);

  endFault();
  await tryAgain(page.getByRole('main'));
  await expect(page.getByText('Delegate guide')).toBeVisible();
});

test('no URL opens a private event’s page without a login', async ({ page, visit, sandbox }) => {
  await visit('/private/modules/1login/html');
  await expect(page).toHaveURL(/\/private\/login$/);

  // Open the page within the running app, as the browser's Back button does after a logout.
  await navigateInApp(page, '/private/modules/1/html');
  await expect(page).toHaveURL(/\/private\/login$/);
  expect(sandbox.traffic.requests('/private/modules/')).toEqual([]);
});

test('a single sign-on token is removed from the URL immediately, and sent only once', async ({
  page,
  visit,
  sandbox,
}) => {
  const exchange = '/auth/exchange-token/';
  const release = sandbox.traffic.hold(exchange);
  sandbox.traffic.fail(exchange, { status: 400 });
  await visit('/demo/modules/1/html?sso_token=once&from=mail');
  await expect.poll(() => sandbox.traffic.requests(exchange)).toHaveLength(1);
  expect(page.url()).not.toContain('sso_token');
  release();

  await expect(page.getByRole('main', { name: 'Main Page Content' })).toBeVisible();
  await expect(page).toHaveURL(/\/html\?from=mail$/);
  expect(sandbox.traffic.requests(exchange).map(({ body }) => body)).toEqual([{ token: 'once' }]);
});

test.describe('the app starts on a device whose storage is', () => {
  const keys = [
    'device-id',
    'language-demo',
    'pv-container-new',
    'portal-return',
    'pv-token',
    'passcodeToken',
    'anon-token',
  ].concat(['auth-info', 'portal-config', 'otp-signature', 'cookie-preferences', 'home'].map((name) => `demo-${name}`));

  for (const damage of ['{"cut', '[1]', '{"$$_":"☃"}', '{"$$_":null}']) {
    test(`damaged: ${damage}`, async ({ page, visit }) => {
      await visit('/demo', { storage: Object.fromEntries(keys.map((key) => [key, damage])) });
      await expect(page).toHaveURL(HOME);
    });
  }

  for (const state of ['full', 'blocked']) {
    test(state, async ({ page, visit, sandbox }) => {
      await page.addInitScript(`(() => {
        const refuse = () => { throw new DOMException('Refused'); };
        // Keep the storage usable in the SVG file that the fixture "visit" opens to fill the storage.
        if (location.pathname.endsWith('.svg')) return;
        if (${state === 'full'}) Storage.prototype.setItem = refuse;
        else Object.defineProperty(window, 'localStorage', { get: refuse });
      })()`);
      await visit('/demo');
      await expect(page).toHaveURL(HOME);
      expect(sandbox.traffic.requests(MODULES)[0]?.headers).toHaveProperty('x-pv-device-id');
    });
  }
});

for (const [who, as] of [
  ['a visitor', undefined],
  ['an attendee', CAST.maya],
] as const) {
  test(`the app doesn’t repeat the requests that index.html has prefetched for ${who}`, async ({ page, visit }) => {
    test.slow();
    const sentRequests: { from: string; url: string }[] = [];
    page.on('request', (request) => sentRequests.push({ from: page.url(), url: request.url() }));
    const { home, agenda, speakers, companies, feed, qanda, challenges, liveStreams, videos, documents, social } =
      MODULE_IDS;
    const pages = {
      [home]: 'html',
      [agenda]: 'agenda',
      [speakers]: 'people',
      [companies]: 'companies',
      [feed]: 'feed',
      [qanda]: 'qanda',
      [challenges]: 'gamification',
      [liveStreams]: 'live-stream',
      [videos]: 'videolibrary',
      [documents]: 'document',
      [social]: 'social-media',
    };
    for (const [id, type] of Object.entries(pages)) {
      // Returns only this page's requests, because the previous page may have sent more in the meantime.
      const urls = () =>
        sentRequests
          .filter(({ from, url }) => from.includes(`/demo/modules/${id}/`) && url.includes('/api/'))
          .map(({ url }) => url);
      await visit(`/demo/modules/${id}/${type}`, { as });
      await expect.poll(urls).toContainEqual(expect.stringContaining('/banner-ads/'));
      const prefetchedUrls = urls().filter((url) => /\/demo\/(edit-profile\/|modules\/\d+\/.+)?$/.test(url));
      expect(prefetchedUrls, type).toEqual([...new Set(prefetchedUrls)]);
      expect(prefetchedUrls.filter((url) => /modules\/\d+\/\w+\/$/.test(url))).toHaveLength(1);
    }
  });
}
