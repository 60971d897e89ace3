import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { expect, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';

const AGENDA = '/demo/modules/2/agenda/list';

/** Makes the browser remember a script's failure until the page is reloaded, as some browsers do. */
async function cacheFailedModules(page: Page): Promise<void> {
  const failedUrls = new Set<string>();
  page.on('request', (request) => request.isNavigationRequest() && failedUrls.clear());
  await page.route(/\.js$/, async (route, request) => {
    const isModule = request.resourceType() === 'script';
    const fetched = failedUrls.has(request.url()) && isModule ? undefined : await route.fetch().catch(() => undefined);
    if (isModule && !fetched?.ok()) failedUrls.add(request.url());
    const handled = fetched?.ok() || (fetched && !isModule) ? route.fulfill({ response: fetched }) : route.abort();
    // Ignore the error if the test has ended before this response.
    await handled.catch(() => undefined);
  });
}

test.use(PHONE);

for (const [script, status] of [
  ['preload', 503],
  ['main', 0],
  ['app', 503],
  ['rolldown-runtime', 503],
  ['styles', 503],
  ['icons', 503],
  ['frame', 0],
  ['pieces', 503],
  ['later', 503],
  ['chunk', 503],
] as const) {
  test(`a visit continues after the file "${script}" has failed to load, even if the browser caches the failure`, async ({
    page,
    visit,
    sandbox,
    demo,
    expectedErrors,
  }) => {
    expectedErrors.push(/The script .* failed to load/, /Refused to apply style/);
    await cacheFailedModules(page);
    sandbox.fileTraffic.fail(new RegExp(`/${script}-[\\w-]{8}\\.`), { status, times: script === 'styles' ? 3 : 1 });
    await visit(AGENDA, { as: CAST.maya });

    const session = page.locator('pv-agenda-card').first();
    await expect(session).toBeVisible();
    // The splash screen covers the page for as long as the style sheet is missing.
    await expect(page.locator('#pv-splashscreen')).toBeHidden();
    await waitForSubscribers(demo, { person: CAST.maya });
    await session.click();
    await expect(page).toHaveURL(/\/session\/\d+/);
    await button(page, 'Navigation Menu').click();
    await expect(page.getByRole('navigation', { name: 'Main Navigation' })).toBeVisible();
  });
}

test('a first visit continues once the layout’s code is available, and offers no update', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/The script .* failed to load/);
  await cacheFailedModules(page);
  const endFault = sandbox.fileTraffic.fail('/frame-', { status: 502 });
  await visit(AGENDA);
  await expect(page).toHaveURL('/failed-to-load/demo');
  endFault();
  await expect(page.locator('pv-agenda-card').first()).toBeVisible();
  await expect(page.getByText('New update available!')).toBeHidden();
});

test('a visit continues after all scripts and styles have failed with the connection', async ({
  page,
  visit,
  sandbox,
}) => {
  const endFault = sandbox.fileTraffic.fail(/\.(js|css)$/, { status: 0 });
  await visit(AGENDA);
  endFault();
  await expect(page.locator('pv-agenda-card').first()).toBeVisible({ timeout: 45_000 });
});

test('a browser that is too old for the app doesn’t reload it in a loop', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/too old/);
  await page.route('**/main-*.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'throw new Error("too old")' }),
  );
  await visit(AGENDA);
  const starts = () => sandbox.traffic.requests(/^GET \/api\/apps\/demo\/$/);
  await expect.poll(starts).toHaveLength(1);
  await page.clock.fastForward(60_000);
  await page.waitForLoadState('networkidle');
  expect(starts()).toHaveLength(1);
});

test('a page or dialog opens although its script fails to load at first', async ({ page, visit, sandbox }) => {
  await cacheFailedModules(page);
  await visit(AGENDA, { as: CAST.maya });
  await expect(page.locator('pv-agenda-card').first()).toBeVisible();
  await page.waitForLoadState('networkidle');

  sandbox.fileTraffic.fail('.js', { status: 503, times: 1 });
  await button(page, 'Filter').click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');

  sandbox.fileTraffic.fail('.js', { status: 0, times: 1 });
  await button(page, 'Profile').click();
  await page.getByRole('button', { name: 'My Notes' }).click();
  await expect(page.getByText('People to follow up with')).toBeVisible();
});
