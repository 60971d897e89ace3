import type { Page } from '@playwright/test';
import { termsAcceptancesOf } from '@sandbox/features/terms/endpoints';
import { CAST, PASSCODE, PASSWORD } from '@sandbox/platform/cast';
import { settingsOf } from '@sandbox/platform/settings';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, test } from '../support/journey';
import { button, field } from '../support/locators';
import { logIn, logInWithSingleSignOn } from '../support/login-steps';
import { waitForHomePage } from '../support/navigation';
import { tryAgain } from '../support/try-again';

const ACCOUNT = '/demo/user/account?from=mail';

const account = (page: Page) => page.getByRole('heading', { name: 'Account Settings' });

test('a start that fails costs nobody their login or their page', async ({ page, visit, sandbox }) => {
  const { logins, traffic } = sandbox;
  await visit(ACCOUNT, { as: CAST.maya });
  await expect(account(page)).toBeVisible();

  const faults = {
    'the server fails': () => traffic.fail('/edit-profile/'),
    'the connection drops': () => traffic.fail('/edit-profile/', { status: 0 }),
    'the token cannot be renewed': () => {
      logins.expireTokens();
      return traffic.fail('/refresh-token/');
    },
  };
  for (const [name, begin] of Object.entries(faults)) {
    await test.step(name, async () => {
      const endFault = begin();
      await page.reload();
      await expect(page).toHaveURL('/failed-to-load/demo');
      await page.reload();
      await expect(button(page, 'RETRY')).toBeEnabled();
      endFault();
      await tryAgain(page, 'RETRY');
      await expect(account(page)).toBeVisible();
      await expect(page).toHaveURL(ACCOUNT);
    });
  }
});

test('terms that cannot be loaded lock nobody out, and are asked for again', async ({ page, visit, sandbox, demo }) => {
  termsAcceptancesOf(demo).delete(CAST.maya.id);
  const endFault = sandbox.traffic.fail(/\/terms\/$/);
  await visit(ACCOUNT, { as: CAST.maya });
  await expect(page.getByText('There was an issue when trying to load the Terms & Conditions.')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Close').click();
  await expect(account(page)).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);

  endFault();
  await expect(async () => {
    await page.clock.fastForward(5000);
    await expect(button(page, 'Accept')).toBeVisible({ timeout: 1000 });
  }).toPass();
});

test('terms that are accepted on another device while they cannot be loaded do not come back', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  termsAcceptancesOf(demo).delete(CAST.maya.id);
  const endFault = sandbox.traffic.fail(/\/terms\/$/);
  await visit(ACCOUNT, { as: CAST.maya });
  await button(page, 'Close').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  termsAcceptancesOf(demo).add(CAST.maya.id);
  const asked = () => sandbox.traffic.requests('/has-accepted/').length;
  const before = asked();
  endFault();
  await expect(async () => {
    await page.clock.fastForward(5000);
    expect(asked()).toBeGreaterThan(before);
  }).toPass();
  await expect(account(page)).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a login goes through although its last step fails at first', async ({ page, visit, sandbox }) => {
  await visit('/demo/login');
  sandbox.traffic.fail('/edit-profile/', { times: 3 });
  await logIn(page, CAST.maya.email);
  await waitForHomePage(page);
});

test('a login goes through although each of its requests is lost for good', async ({ page, visit, sandbox }) => {
  settingsOf(sandbox.event('private')).toggle_passcode = true;
  await visit('/private/login');
  const steps = [
    { request: '/check-email/', label: 'Email Address', text: CAST.maya.email },
    { request: '/auth/login/', label: 'Password', text: PASSWORD },
    { request: '/verify-passcode/', label: 'Passcode', text: PASSCODE },
  ];
  for (const { request, label, text } of steps) {
    const lost = Promise.withResolvers<undefined>();
    await page.route(`**${request}`, () => lost.resolve(undefined), { times: 1 });
    await field(page, label).fill(text);
    await field(page, label).press('Enter');
    await lost.promise;
    await page.clock.fastForward(2000);
    await expect(page.getByText('automatically try to log you in')).toBeVisible();
    await page.clock.fastForward(60_000);
  }
  await waitForHomePage(page);
});

test('a sign-in or a link that the server cannot check says so', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail(/exchange-token|verify-email/);
  for (const path of ['/sso?sso_token=stale', '/private/verify/stale']) {
    await visit(path);
    await expect(page.getByText('Something went wrong')).toBeVisible();
    await expect(button(page, 'Confirm')).toBeVisible();
  }
});

test('a single sign-on that cannot be completed is completed by a retry', async ({ page, visit, sandbox }) => {
  await visit('/sso');
  const endFault = sandbox.traffic.fail('/edit-profile/');
  await logInWithSingleSignOn(page, CAST.maya.name);
  await fastForwardUntil(page, (expectNow) => expectNow(page).toHaveURL('/failed-to-load/sso'));
  await expect(button(page, 'RETRY')).toBeVisible();
  endFault();
  await tryAgain(page, 'RETRY');
  await waitForHomePage(page);
  await expect(button(page, 'Profile')).toBeVisible();
});

for (const [moment, request] of Object.entries({
  'before the event has opened': /^GET \/api\/apps\/sso\/$/,
  'with its token on the way': '/exchange-token/',
})) {
  test(`a single sign-on outlives a reload ${moment}`, async ({ page, visit, sandbox: { traffic } }) => {
    await visit('/sso/user/notes');
    await expect(field(page, 'Email Address')).toBeVisible();
    const before = traffic.requests(request).length;
    const release = traffic.hold(request);
    await logInWithSingleSignOn(page, CAST.maya.name);
    await expect.poll(() => traffic.requests(request).length).toBeGreaterThan(before);
    await expect(page).not.toHaveURL(/sso_token/);
    await page.reload();
    // The first request never arrives.
    traffic.fail(request, { status: 0, times: 1 });
    release();
    await expect(page.getByText('People to follow up with')).toBeVisible();
    expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('authToken');
  });
}

test('a single sign-on whose token is lost on the way succeeds after a reload', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail('/exchange-token/', { status: 0, times: 1 });
  await visit('/sso/user/notes');
  await logInWithSingleSignOn(page, CAST.maya.name);
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await page.reload();
  await expect(page.getByText('People to follow up with')).toBeVisible();
});
