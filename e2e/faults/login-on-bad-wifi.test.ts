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

test('after a failed start, "RETRY" opens the requested page, and the user is still logged in', async ({
  page,
  visit,
  sandbox,
}) => {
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

test('if the terms fail to load, the user can close them, and they open again once available', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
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

test('terms that failed to load don’t open again if the user has accepted them on another device', async ({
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
  const checkCount = () => sandbox.traffic.requests('/has-accepted/').length;
  const earlierCount = checkCount();
  endFault();
  await expect(async () => {
    await page.clock.fastForward(5000);
    expect(checkCount()).toBeGreaterThan(earlierCount);
  }).toPass();
  await expect(account(page)).toBeVisible();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a login succeeds although loading the profile fails three times', async ({ page, visit, sandbox }) => {
  await visit('/demo/login');
  sandbox.traffic.fail('/edit-profile/', { times: 3 });
  await logIn(page, CAST.maya.email);
  await waitForHomePage(page);
});

test('a login succeeds although the first request of each step never gets a response', async ({
  page,
  visit,
  sandbox,
}) => {
  settingsOf(sandbox.event('private')).toggle_passcode = true;
  await visit('/private/login');
  const steps = [
    { request: '/check-email/', label: 'Email Address', text: CAST.maya.email },
    { request: '/auth/login/', label: 'Password', text: PASSWORD },
    { request: '/verify-passcode/', label: 'Passcode', text: PASSCODE },
  ];
  for (const { request, label, text } of steps) {
    const requestSent = Promise.withResolvers<undefined>();
    await page.route(`**${request}`, () => requestSent.resolve(undefined), { times: 1 });
    await field(page, label).fill(text);
    await field(page, label).press('Enter');
    await requestSent.promise;
    await page.clock.fastForward(2000);
    await expect(page.getByText('automatically try to log you in')).toBeVisible();
    await page.clock.fastForward(60_000);
  }
  await waitForHomePage(page);
});

test('an error is shown if the server fails to check a single sign-on or a verification link', async ({
  page,
  visit,
  sandbox,
}) => {
  sandbox.traffic.fail(/exchange-token|verify-email/);
  for (const path of ['/sso?sso_token=stale', '/private/verify/stale']) {
    await visit(path);
    await expect(page.getByText('Something went wrong')).toBeVisible();
    await expect(button(page, 'Confirm')).toBeVisible();
  }
});

test('"RETRY" completes a single sign-on for which the profile failed to load', async ({ page, visit, sandbox }) => {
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
  'before the event has loaded': /^GET \/api\/apps\/sso\/$/,
  'while its token is being exchanged': '/exchange-token/',
})) {
  test(`a single sign-on succeeds after a reload ${moment}`, async ({ page, visit, sandbox: { traffic } }) => {
    await visit('/sso/user/notes');
    await expect(field(page, 'Email Address')).toBeVisible();
    const earlierCount = traffic.requests(request).length;
    const release = traffic.hold(request);
    await logInWithSingleSignOn(page, CAST.maya.name);
    await expect.poll(() => traffic.requests(request).length).toBeGreaterThan(earlierCount);
    await expect(page).not.toHaveURL(/sso_token/);
    await page.reload();
    // Fail the request from before the reload, so that the server processes only the reloaded page's request.
    traffic.fail(request, { status: 0, times: 1 });
    release();
    await expect(page.getByText('People to follow up with')).toBeVisible();
    expect(await page.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('authToken');
  });
}

test('a single sign-on whose token request failed succeeds after a reload', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail('/exchange-token/', { status: 0, times: 1 });
  await visit('/sso/user/notes');
  await logInWithSingleSignOn(page, CAST.maya.name);
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await page.reload();
  await expect(page.getByText('People to follow up with')).toBeVisible();
});
