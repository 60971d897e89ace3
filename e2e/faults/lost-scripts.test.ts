import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { expect, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';

const AGENDA = '/demo/modules/2/agenda/list';

/** Makes the browser one of those that remember a module that was lost, until the document is replaced. */
async function rememberLostModules(page: Page): Promise<void> {
  const lost = new Set<string>();
  page.on('request', (request) => request.isNavigationRequest() && lost.clear());
  await page.route(/\.js$/, async (route, request) => {
    const isModule = request.resourceType() === 'script';
    const answer = lost.has(request.url()) && isModule ? undefined : await route.fetch().catch(() => undefined);
    if (isModule && !answer?.ok()) lost.add(request.url());
    const answered = answer?.ok() || (answer && !isModule) ? route.fulfill({ response: answer }) : route.abort();
    // The journey may be over by then.
    await answered.catch(() => undefined);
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
  test(`a visit goes on after losing ${script}, also where the browser remembers it`, async ({
    page,
    visit,
    sandbox,
    demo,
    expectedErrors,
  }) => {
    expectedErrors.push(/cannot be had/, /Refused to apply style/);
    await rememberLostModules(page);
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

test('a first visit goes on by itself after a long loss of the frame, with no word of a release', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/cannot be had/);
  await rememberLostModules(page);
  const endFault = sandbox.fileTraffic.fail('/frame-', { status: 502 });
  await visit(AGENDA);
  await expect(page).toHaveURL('/failed-to-load/demo');
  endFault();
  await expect(page.locator('pv-agenda-card').first()).toBeVisible();
  await expect(page.getByText('New update available!')).toBeHidden();
});

test('a visit goes on after losing all scripts at once, with the connection', async ({ page, visit, sandbox }) => {
  const endFault = sandbox.fileTraffic.fail(/\.(js|css)$/, { status: 0 });
  await visit(AGENDA);
  endFault();
  await expect(page.locator('pv-agenda-card').first()).toBeVisible({ timeout: 45_000 });
});

test('a browser that cannot run the app loads it only once', async ({ page, visit, sandbox, expectedErrors }) => {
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

test('the page or the dialog behind a tap opens although its script was lost', async ({ page, visit, sandbox }) => {
  await rememberLostModules(page);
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
