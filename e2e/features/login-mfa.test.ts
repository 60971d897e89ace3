import type { Page } from '@playwright/test';
import { addMfaDevice } from '@sandbox/features/mfa/records';
import { totp } from '@sandbox/features/mfa/totp';
import { CAST, PASSCODE } from '@sandbox/platform/cast';
import { settingsOf } from '@sandbox/platform/settings';
import { allowClipboard } from '../support/chromium-tools';
import { expect, expectAccessible, test } from '../support/journey';
import { button, field } from '../support/locators';
import {
  dismissAlertDialog,
  inArabicDigits,
  lastMailedLinkOrCode,
  logIn,
  logOut,
  logInWithSingleSignOn,
  typeSecurityCode,
} from '../support/login-steps';
import { navigateInApp } from '../support/navigation';

const { maya } = CAST;
const HOME = /\/modules\/1\//;

const cell = (page: Page, position: number) => field(page, `Character ${position} of 6`);
const typedCode = (page: Page) =>
  page
    .getByLabel(/^Character/)
    .evaluateAll((cells: HTMLInputElement[]) => cells.map(({ value }) => value || '_').join(''));

test('the user sets up an authenticator, enters its code at the next login, and trusts the device', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/mfa');
  await logIn(page, maya.email);
  await expect(page.getByRole('heading', { name: 'This app requires 2-Factor Authentication' })).toBeVisible();
  await expect(page.getByRole('img', { name: 'QR code' })).not.toHaveJSProperty('naturalWidth', 0);
  await expectAccessible(page);
  const key = await page.getByRole('code').innerText();
  const code = () => totp(key, sandbox.now().toMillis());
  await allowClipboard(page);
  await button(page, 'Copy').click();
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe(key);

  await button(page, 'Next').click();
  await typeSecurityCode(page, 'abcdef');
  await page.keyboard.press('Enter');
  await dismissAlertDialog(page, 'That code is not correct');
  expect(await typedCode(page)).toBe('abcdef');
  await expect(cell(page, 1)).toBeFocused();
  await page.keyboard.type(code());
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(HOME);

  await logOut(page);
  await logIn(page, maya.email);
  await button(page, 'I’ve lost my Authenticator device').click();
  await dismissAlertDialog(page, 'contact your event organiser');
  await typeSecurityCode(page, inArabicDigits(code()));
  await page.getByRole('checkbox', { name: 'Trust this device for 30 days' }).check();
  await expectAccessible(page);
  await button(page, 'Next').click();
  await expect(page).toHaveURL(HOME);

  await logOut(page);
  await logIn(page, maya.email);
  await expect(page).toHaveURL(HOME);
});

test('after a reload, an event uses its own second factor, not the one of the portal', async ({
  page,
  visit,
  sandbox,
}) => {
  settingsOf(sandbox.event('portal')).mfa_security = 'authenticator';
  const enter = async (name: string) => {
    const { key } = addMfaDevice(sandbox.event(name), maya);
    await visit(`/${name}/login`);
    await logIn(page, maya.email);
    await typeSecurityCode(page, totp(key, sandbox.now().toMillis()));
    await page.keyboard.press('Enter');
    await expect(page).toHaveURL(/\/modules\//);
  };
  await enter('portal');
  await button(page, 'Grid Security Forum').click();
  await expect(page.getByText('You do not have access to this application.').first()).toBeVisible();

  await enter('mfa');
  await page.reload();
  await expect(page.getByRole('link', { name: 'Agenda' })).toBeVisible();
});

test('single sign-on asks for the second factor too, also after a reload', async ({ page, visit, sandbox }) => {
  settingsOf(sandbox.event('sso')).mfa_security = 'authenticator';
  await visit('/sso/user/notes');
  await logInWithSingleSignOn(page, maya.name);
  await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible();
  await page.reload();
  const key = await page.getByRole('code').innerText();
  await button(page, 'Next').click();
  await typeSecurityCode(page, totp(key, sandbox.now().toMillis()));
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL('/sso/user/notes');
});

test('while one tab asks for the second factor, the other tabs don’t change', async ({ page, visit, sandbox }) => {
  Object.assign(settingsOf(sandbox.event('sso')), { privacy: 'public', mfa_security: 'email' });
  const agenda = /^[^?]+\/sso\/modules\/2\/agenda/;
  await visit('/sso/modules/2/agenda');
  await expect(button(page, 'Log In')).toBeVisible();
  const secondTab = await page.context().newPage();
  await secondTab.goto('/sso/login');
  await logInWithSingleSignOn(secondTab, maya.name);
  await button(secondTab, 'Email me a code').click();
  await expect(cell(secondTab, 1)).toBeVisible();
  await expect(page).toHaveURL(agenda);
  await typeSecurityCode(secondTab, lastMailedLinkOrCode(sandbox));
  await button(secondTab, 'Next').click();
  await expect(button(page, 'Profile')).toBeVisible();
  await expect(page).toHaveURL(agenda);
});

test('all requests at the start contain the proof of the second factor', async ({ page, visit, sandbox }) => {
  await visit('/mfa-email');
  await logIn(page, maya.email);
  await button(page, 'Email me a code').click();
  await expect(cell(page, 1)).toBeVisible();
  await typeSecurityCode(page, lastMailedLinkOrCode(sandbox));
  await button(page, 'Next').click();
  await expect(page).toHaveURL(HOME);
  const requestCount = sandbox.traffic.requests().length;
  await page.goto('/mfa-email/modules/2/agenda');
  await expect(page.getByRole('main').getByText('Streets for people')).toBeVisible();
  expect(
    sandbox.traffic
      .requests()
      .slice(requestCount)
      .filter(({ status }) => status === 403),
  ).toEqual([]);
});

test('the user has the code e-mailed twice, enters the code, and then the passcode', async ({
  page,
  visit,
  sandbox,
}) => {
  settingsOf(sandbox.event('mfa-email')).toggle_passcode = true;
  await visit('/mfa-email');
  await logIn(page, maya.email);
  await button(page, 'Email me a code').click();
  await button(page, "Didn't receive the email?").click();
  const releaseResponse = sandbox.traffic.hold('/send-mfa-email/', { afterProcessing: true });
  await button(page, 'Resend').click();
  await expect.poll(() => sandbox.outbox.length).toBe(2);
  await expect(page.getByRole('alertdialog')).toBeHidden();
  await page.clock.fastForward(30_000);

  // The first request to check the code never reaches the server. The app must not resend the second request, because a
  // code works only once.
  const endFault = sandbox.traffic.fail('/validate-token/', { status: 0 });
  await typeSecurityCode(page, lastMailedLinkOrCode(sandbox));
  await button(page, 'Next').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  endFault();
  const countAttempts = () => sandbox.traffic.requests('/validate-token/').length;
  const requestCount = countAttempts();
  const release = sandbox.traffic.hold('/validate-token/');
  await button(page, 'Next').click();
  await expect.poll(countAttempts).toBe(requestCount + 1);
  await expect(button(page, 'Next')).toBeDisabled();
  release();
  await field(page, 'Passcode').fill(`${PASSCODE} `);
  expect(countAttempts()).toBe(requestCount + 1);
  // The response to "Resend" arrives when the user has already reached a later step.
  releaseResponse();
  await expect.poll(() => sandbox.traffic.requests('/send-mfa-email/').at(-1)?.status).toBe(200);
  const releasePerson = sandbox.traffic.hold('/edit-profile/');
  await button(page, 'Confirm').click();
  await expect(page.getByText('This is taking a bit longer than usual')).toBeVisible();
  releasePerson();
  await expect(page).toHaveURL(HOME);
});

test('a login that awaits an e-mailed code survives a reload, but ends when another page opens', async ({
  page,
  visit,
  sandbox,
}) => {
  settingsOf(sandbox.event('mfa-email')).privacy = 'public';
  const requestCode = async () => {
    await logIn(page, maya.email);
    await button(page, 'Email me a code').click();
    await expect(cell(page, 1)).toBeVisible();
  };
  await visit('/mfa-email/login');
  await requestCode();
  await page.reload();
  await expect(cell(page, 1)).toBeVisible();
  await page.goto('/mfa-email/modules/2/agenda');
  await expect(page.getByRole('main').getByText('Streets for people')).toBeVisible();
  await page.goto('/mfa-email/login');

  await requestCode();
  await page.reload();
  await typeSecurityCode(page, lastMailedLinkOrCode(sandbox));
  await button(page, 'Next').click();
  await expect(page).toHaveURL(HOME);
  expect(sandbox.outbox).toHaveLength(2);
  await logOut(page);
  await page.reload();
  await expect(field(page, 'Email Address')).toBeEditable();
});

test('the user can request the e-mailed code again, or cancel the login, if the server doesn’t respond', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/mfa-email');
  await logIn(page, maya.email);
  await page.route('**/send-mfa-email/', () => undefined, { times: 1 });
  await button(page, 'Email me a code').click();
  await expect(page.getByRole('button', { name: 'Email me a code' })).toBeDisabled();
  await page.clock.fastForward(30_000);
  const releaseMail = sandbox.traffic.hold('/send-mfa-email/');
  await button(page, 'Email me a code').click();
  await expect(page.getByRole('button', { name: 'Email me a code' })).toBeDisabled();
  releaseMail();

  await typeSecurityCode(page, '123456');
  sandbox.traffic.hold('/validate-token/');
  await button(page, 'Next').click();
  await expect(button(page, 'Next')).toBeDisabled();
  await page.clock.fastForward(5000);
  await button(page, 'Cancel').click();
  await logIn(page, maya.email);
  await expect(button(page, 'Email me a code')).toBeEnabled();
});

test('the user can dismiss the optional second factor permanently', async ({ page, visit, sandbox }) => {
  settingsOf(sandbox.event('private')).mfa_security = 'password';
  await visit('/private');
  await logIn(page, maya.email);
  await expect(page.getByRole('heading', { name: 'Enable 2-Factor Authentication?' })).toBeVisible();
  await expectAccessible(page);
  await button(page, "Don't ask me again").click();
  await expect(page).toHaveURL(HOME);

  await logOut(page);
  await expect(page).toHaveURL('/private/login');
  await page.reload();
  await logIn(page, maya.email);
  await expect(page).toHaveURL(HOME);
});

test('on a public event, a user who leaves an unfinished login continues as a visitor', async ({
  page,
  visit,
  demo,
}) => {
  settingsOf(demo).mfa_security = 'password';
  const offer = page.getByRole('heading', { name: 'Enable 2-Factor Authentication?' });
  await visit('/demo/login');
  await logIn(page, maya.email);
  await expect(offer).toBeVisible();
  await page.getByRole('link', { name: 'Agenda' }).click();
  await expect(page.getByRole('main').getByText('Streets for people')).toBeVisible();

  await navigateInApp(page, '/demo/user/notes');
  await logIn(page, maya.email);
  await button(page, 'Ask me later').click();
  await expect(page).toHaveURL('/demo/user/notes');
});

test('an unfinished single sign-on ends when the user opens another page', async ({ page, visit, sandbox }) => {
  Object.assign(settingsOf(sandbox.event('sso')), { privacy: 'public', mfa_security: 'email' });
  const question = page.getByRole('heading', { name: 'This app requires 2-Factor Authentication' });
  const signOnHalfway = async () => {
    await visit('/sso/login');
    await logInWithSingleSignOn(page, maya.name);
    await expect(question).toBeVisible();
  };
  const expectVisitor = async () => {
    await expect(page.getByRole('main').getByText('Streets for people')).toBeVisible();
    await page.reload();
    await expect(page.getByRole('main').getByText('Streets for people')).toBeVisible();
    await expect(button(page, 'Log In')).toBeVisible();
  };
  await signOnHalfway();
  await button(page, 'Log In').click();
  await button(page, 'Login').click();
  await expect(field(page, 'Email Address')).toBeEditable();
  await page.getByRole('link', { name: 'Agenda' }).click();
  await expectVisitor();

  await signOnHalfway();
  await page.reload();
  await expect(question).toBeVisible();
  await navigateInApp(page, '/sso/modules/2/agenda');
  await expectVisitor();
});

test('"Ask me later" opens the setup of the second factor if the server requires one', async ({
  page,
  visit,
  sandbox,
}) => {
  const settings = settingsOf(sandbox.event('mfa'));
  settings.mfa_security = 'password';
  await visit('/mfa');
  await expect(field(page, 'Email Address')).toBeVisible();
  // The organiser changes the setting while the page is open.
  settings.mfa_security = 'authenticator';
  const endFault = sandbox.traffic.fail('/qr-code/');
  await logIn(page, maya.email);
  await button(page, 'Ask me later').click();
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  await expectAccessible(page);

  endFault();
  await button(page, 'Cancel').click();
  await logIn(page, maya.email);
  await expect(page.getByRole('img', { name: 'QR code' })).toBeVisible();
});

test('the user can type or paste the code, or let a password manager fill it in', async ({ page, visit, sandbox }) => {
  await allowClipboard(page);
  addMfaDevice(sandbox.event('mfa'), maya);
  await visit('/mfa');
  await logIn(page, maya.email);
  await expect(cell(page, 1)).toBeFocused();

  await page.keyboard.type('123');
  await page.keyboard.press('Backspace');
  await expect(cell(page, 3)).toBeFocused();
  expect(await typedCode(page)).toBe('12____');
  await expect(button(page, 'Next')).toBeDisabled();

  await page.evaluate(() => navigator.clipboard.writeText('987 654 32'));
  await page.keyboard.press('ControlOrMeta+V');
  await expect(cell(page, 6)).toBeFocused();
  await page.keyboard.press('ArrowLeft');
  await page.keyboard.type('0');
  expect(await typedCode(page)).toBe('129806');

  await cell(page, 1).fill('445566');
  expect(await typedCode(page)).toBe('445566');
  await expect(button(page, 'Next')).toBeEnabled();
});
