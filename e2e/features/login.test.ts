import type { Page, Route } from '@playwright/test';
import { issueOneTimeToken } from '@sandbox/features/login/one-time-tokens';
import { CAST, PASSCODE, PASSWORD } from '@sandbox/platform/cast';
import { personByEmail, personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import { expect, expectAccessible, test } from '../support/journey';
import { button, field } from '../support/locators';
import {
  dismissAlertDialog,
  submitEmail,
  inArabicDigits,
  lastMailedLinkOrCode,
  logIn,
  logOut,
} from '../support/login-steps';
import { openViaEmptyPage } from '../support/navigation';

const { maya, tom } = CAST;

/**
 * Simulates a user who returns to the tab. The tested browser fires no `focus` event, because it treats all tabs as
 * active.
 */
const returnTo = (page: Page) => page.evaluate(() => dispatchEvent(new Event('focus')));

test('the user logs in with the keyboard only, and the requested page opens', async ({ page, visit }) => {
  await visit('/private/user/account?from=mail');
  await expect(page).toHaveURL('/private/login');
  await page.reload();
  await expect(field(page, 'Email Address')).toBeFocused();
  await page.keyboard.type('maya@');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Needs to be a valid email address')).toBeVisible();
  await expectAccessible(page);
  await page.keyboard.type('example.com');
  await page.keyboard.press('Enter');

  const password = field(page, 'Password');
  await expect(password).toBeFocused();
  await expect(field(page, 'Email Address')).not.toBeEditable();
  await page.keyboard.type('Not-my-pa55word');
  await page.keyboard.press('Enter');
  await dismissAlertDialog(page, 'Unable to log in');
  await expect(password).toHaveValue('Not-my-pa55word');

  await button(page, 'Show password').press('Enter');
  await expect(password).toHaveAttribute('type', 'text');
  await expectAccessible(page);
  await password.fill(PASSWORD);
  await password.press('Enter');
  await expect(page).toHaveURL('/private/user/account?from=mail');

  await page.reload();
  await expect(page.getByRole('heading', { name: 'Account Settings' })).toBeVisible();
});

test('a login ignores a redirect to another event, and the Back button then skips the login form', async ({
  page,
  visit,
}) => {
  await visit(`/demo/people/${tom.id}`);
  await visit('/demo/login?redirect=/private/demo');
  await logIn(page, maya.email);
  await expect(page.getByText('You have logged in successfully')).toBeVisible();
  await expect(page).toHaveURL(/\/demo\/modules\/1\//);
  await page.goBack();
  await expect(page.getByRole('heading', { name: tom.name })).toBeVisible();
});

test('a correct passcode opens the event, also at the next visit', async ({ page, visit }) => {
  await visit('/passcode');
  await field(page, 'Passcode').fill('harbour');
  await button(page, 'Confirm').click();
  await dismissAlertDialog(page, 'Invalid Passcode');
  await expect(field(page, 'Passcode')).toHaveValue('harbour');
  await expectAccessible(page);

  await field(page, 'Passcode').fill(inArabicDigits(PASSCODE));
  await button(page, 'Confirm').click();
  await expect(page).toHaveURL(/\/passcode\/modules\/1\//);
  await visit('/passcode');
  await expect(page).toHaveURL(/\/passcode\/modules\/1\//);
});

test('a new user registers, verifies the e-mail address in another tab, and accepts the terms', async ({
  page,
  context,
  visit,
  sandbox,
}) => {
  await visit('/private');
  await submitEmail(page, 'Ines.Duarte@example.com');
  await field(page, 'First Name').fill('Inês');
  await field(page, 'Last Name').fill('Duarte');
  await field(page, 'Password').fill('Tramline28');
  await expect(page.getByText('Almost there')).toBeVisible();
  await field(page, 'Confirm Password').fill('Tramline28');
  await field(page, 'Password').fill('Tramline28!');
  await expect(page.getByText('Your password is strong')).toBeVisible();
  await expect(page.getByText('Passwords do not match')).toBeVisible();
  await expect(button(page, 'Register')).toBeDisabled();
  await expectAccessible(page);
  await field(page, 'Confirm Password').fill('Tramline28!');
  await button(page, 'Register').click();

  const attempts: Route[] = [];
  await page.route('**/check-email/', (route) => void attempts.push(route), { times: 1 });
  await button(page, 'Send verification link').click();
  await expect.poll(() => attempts).toHaveLength(1);
  await page.clock.fastForward(30_000);
  await button(page, 'Send verification link').click();
  await dismissAlertDialog(page, 'a verification email has been sent');
  const secondTab = await context.newPage();
  await secondTab.goto(lastMailedLinkOrCode(sandbox));
  await dismissAlertDialog(secondTab, 'has now been verified');
  await secondTab.close();
  await returnTo(page);
  await dismissAlertDialog(page, 'has now been verified');

  await page.getByRole('link', { name: 'Privacy Policy' }).click();
  await expect(page.getByRole('heading', { name: '1. Who we are' })).toBeVisible();
  await button(page, 'Return').click();
  await expectAccessible(page);
  // Let the first request for a verification link continue. Its late response must have no effect.
  await Promise.all([page.waitForResponse('**/check-email/'), ...attempts.map((first) => first.continue())]);
  await button(page, 'Accept').click();
  await page.getByRole('checkbox', { name: 'Available for Chat Messaging' }).uncheck();
  await expectAccessible(page);
  await button(page, 'Ok').click();

  await expect
    .poll(() => personByEmail(sandbox.event('private'), 'ines.duarte@example.com'))
    .toMatchObject({ chat_enabled: false, show_in_people_modules: true });
  await expect(page).toHaveURL(/\/private\/modules\/1\//);
});

test('a user whose e-mail address has been verified meanwhile continues with the password', async ({
  page,
  visit,
  sandbox,
}) => {
  const person = personById(sandbox.event('private'), maya.id);
  person.valid_email = false;
  await visit('/private');
  await submitEmail(page, maya.email);
  await expect(button(page, 'Send verification link')).toBeVisible();
  person.valid_email = true;
  await button(page, 'Send verification link').click();
  await field(page, 'Password').fill(PASSWORD);
  await field(page, 'Password').press('Enter');
  await expect(page).toHaveURL(/\/private\/modules\/1\//);
  expect(sandbox.outbox).toEqual([]);
});

test('a logged-in user who opens the login page is redirected', async ({ page, visit }) => {
  await visit('/private/login', { as: maya });
  await expect(page).toHaveURL(/\/private\/modules\/1\//);
  await visit('/private/login?redirect=/private/user/account');
  await expect(page).toHaveURL('/private/user/account');
  await visit('/private/verify/used-yesterday');
  await dismissAlertDialog(page, 'This link has expired');
  await expect(page).toHaveURL(/\/private\/modules\/1\//);
});

test('a logged-in user with an unverified address requests a link, which works on any device', async ({
  page,
  visit,
  sandbox,
}) => {
  const event = sandbox.event('private');
  const person = personById(event, maya.id);
  person.valid_email = false;
  await visit('/private', { as: maya });
  await expect(field(page, 'Email Address')).toHaveValue(maya.email);
  await button(page, 'Send verification link').click();
  await dismissAlertDialog(page, 'a verification email has been sent');
  expect(sandbox.outbox).toMatchObject([{ to: maya.email }]);

  await page.goto(lastMailedLinkOrCode(sandbox));
  await dismissAlertDialog(page, 'has now been verified');
  await expect(page).toHaveURL(/\/private\/modules\/1\//);
  await page.reload();
  await expect(page).toHaveURL(/\/private\/modules\/1\//);

  const unverifiedLogin = sandbox.logins.start(event, { ...person, valid_email: false });
  await visit('/private/user/account', { storage: { 'private-auth-info': JSON.stringify(unverifiedLogin) } });
  await dismissAlertDialog(page, 'has now been verified');
  await expect(page).toHaveURL('/private/user/account');
});

test('on a public event, a visitor who verifies an e-mail address continues to the login page', async ({
  page,
  visit,
  demo,
}) => {
  await visit(`/demo/verify/${issueOneTimeToken(demo, personById(demo, maya.id), 'verify')}`);
  await dismissAlertDialog(page, 'has now been verified');
  await expect(page).toHaveURL('/demo/login');
});

test('the user resets a forgotten password with an e-mailed link, which works only once', async ({
  page,
  visit,
  sandbox,
}) => {
  const choose = async (password: string, confirmation = password) => {
    await field(page, 'Password').fill(password);
    await field(page, 'Confirm Password').fill(confirmation);
    await button(page, 'Confirm').click();
  };
  await visit('/private');
  await submitEmail(page, maya.email);
  await button(page, 'Forgot Password?').click();
  await dismissAlertDialog(page, 'An email to change your password');

  await page.goto(lastMailedLinkOrCode(sandbox));
  await choose('Riverside-7', 'Riverside-8');
  await expect(page.getByText('Passwords do not match')).toBeVisible();
  await expectAccessible(page);
  await choose('Riverside-7');
  await dismissAlertDialog(page, 'Password has been reset');
  await logIn(page, maya.email, 'Riverside-7');
  await expect(page).toHaveURL(/\/private\/modules\/1\//);

  await page.goto(lastMailedLinkOrCode(sandbox));
  await choose('Riverside-9');
  await dismissAlertDialog(page, 'This link has expired');
  await expect(field(page, 'Password')).toHaveValue('Riverside-9');
});

test('single sign-on opens the requested page, even after going back, a reload or a visit in a second tab', async ({
  page,
  context,
  visit,
  sandbox,
}) => {
  const provider = page.getByRole('group', { name: 'Login with Partner Pass' });
  const account = page.getByRole('link', { name: `Continue as ${maya.name}` });
  await visit('/sso/user/account?from=mail');
  await expect(provider).toBeVisible();
  await expectAccessible(page);
  await button(provider, 'Sign In').click();
  await expect(account).toBeVisible();

  const secondTab = await context.newPage();
  await secondTab.goto(`${sandbox.origin}/sso`);
  await expect(field(secondTab, 'Email Address')).toBeVisible();
  await secondTab.close();
  await page.goBack();
  await expect(provider).toBeVisible();
  await page.reload();
  await button(provider, 'Sign In').click();
  await account.click();
  await expect(page.getByRole('heading', { name: 'Account Settings' })).toBeVisible();
  await expect(page).toHaveURL('/sso/user/account?from=mail');
});

test('a secure event denies access to an unknown e-mail address, and the user can enter another', async ({
  page,
  visit,
  sandbox,
}) => {
  Object.assign(settingsOf(sandbox.event('mfa')), {
    login_page_link_enabled: true,
    login_page_link: '<a href="mailto:desk@example.com">Ask the desk</a> <a href="javascript:steal()">Win a prize</a>',
  });
  await visit('/mfa');
  await expect(page.getByRole('link', { name: 'Ask the desk' })).toBeVisible();
  await expect(page.getByText('Win a prize')).not.toHaveAttribute('href');
  await submitEmail(page, 'stranger@example.com');
  await expect(page.getByText('You do not have access to this application')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Cancel').click();
  await expect(field(page, 'Email Address')).toBeEditable();
  await expect(field(page, 'Email Address')).toHaveValue('stranger@example.com');
});

test('a slow login shows a message, and a failed login shows an error and is not stored', async ({
  page,
  visit,
  sandbox,
}) => {
  const release = sandbox.traffic.hold('/auth/login/');
  const endFault = sandbox.traffic.fail('/edit-profile/');
  await visit('/private');
  await logIn(page, maya.email);
  await expect(button(page, 'Cancel')).toBeDisabled();
  await page.clock.fastForward(2000);
  await expect(page.getByText('This is taking a bit longer than usual')).toBeVisible();

  release();
  await expect(page.getByText('It looks like something has gone wrong.')).toBeVisible();
  await expect(page.getByRole('navigation')).toHaveCount(0);
  expect(await page.evaluate(() => localStorage.getItem('private-auth-info'))).toBeNull();

  endFault();
  await button(page, 'Try again').click();
  await expect(field(page, 'Email Address')).toHaveValue(maya.email);
  await logIn(page, maya.email);
  await expect(page).toHaveURL(/\/private\/modules\/1\//);
});

test('on a public event, "Login" in the menu restarts the form after a wrong address or a failure', async ({
  page,
  visit,
  sandbox,
}) => {
  const startAgain = async () => {
    await button(page, 'Log In').click();
    await button(page, 'Login').click();
    await expect(field(page, 'Email Address')).toBeEditable();
  };
  await visit('/demo/login');
  await submitEmail(page, 'maya@exmaple.com');
  await expect(button(page, 'Register')).toBeVisible();
  await startAgain();

  const endFault = sandbox.traffic.fail('/edit-profile/');
  await logIn(page, maya.email);
  await expect(page.getByText('It looks like something has gone wrong.')).toBeVisible();
  endFault();
  await startAgain();
  await logIn(page, maya.email);
  await expect(page.getByText('You have logged in successfully')).toBeVisible();
});

test('no "slow login" message appears while the error for a wrong password is open', async ({ page, visit }) => {
  await visit('/private');
  await logIn(page, maya.email, 'Not-my-pa55word');
  await expect(page.getByRole('alertdialog')).toBeVisible();
  await page.clock.runFor(3000);
  await expect(field(page, 'Password')).toBeVisible();
  await dismissAlertDialog(page, 'Unable to log in');
});

test('after a server error, the registration form keeps its values except for the password', async ({
  page,
  visit,
  sandbox,
}) => {
  const enterAgain = async () => {
    await openViaEmptyPage(page, 'login');
    await expect(button(page, 'Confirm')).toBeVisible();
  };
  sandbox.traffic.fail('/auth/register/');
  await visit('/demo/login');
  await submitEmail(page, 'ines@example.com');
  const formValues = { 'First Name': 'Inês', 'Last Name': 'Duarte', Password: PASSWORD, 'Confirm Password': PASSWORD };
  for (const [label, text] of Object.entries(formValues)) await field(page, label).fill(text);
  await button(page, 'Register').click();
  await expect(async () => {
    await page.clock.fastForward(5000);
    await expect(page.getByText('It looks like something has gone wrong.')).toBeVisible({ timeout: 200 });
  }).toPass({ timeout: 30_000 });

  await enterAgain();
  await expect(field(page, 'Email Address')).toHaveValue('ines@example.com');
  await button(page, 'Confirm').click();
  await expect(field(page, 'First Name')).toHaveValue('Inês');
  await expect(field(page, 'Last Name')).toHaveValue('Duarte');
  await expect(field(page, 'Password')).toBeEmpty();

  // The last visit caused no server error, so the form is now empty: its next user may be another person.
  await enterAgain();
  await expect(field(page, 'Email Address')).toBeEmpty();
});

test('the language changes immediately, and the form keeps its text', async ({ page, visit }) => {
  await visit('/private');
  await field(page, 'Email Address').fill('maya@');
  await field(page, 'Select Language').selectOption('العربية');
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  await expect(page.getByRole('textbox')).toHaveValue('maya@');
});

test('the user can log out on any page', async ({ page, visit }) => {
  for (const [path, content] of [
    ['/demo/modules/2/agenda/list', page.getByText('The fifteen-minute neighbourhood').first()],
    ['/demo/modules/2/agenda/session/203', page.locator('mux-player')],
    ['/demo/modules/2/agenda/session/207', page.getByTitle('Zoom session')],
    ['/demo/modules/14/abstracts/1', page.getByRole('heading', { level: 1 })],
  ] as const) {
    await visit(path, { as: CAST.maya, storage: { 'experimental-mode': 'on' } });
    await expect(content).toBeVisible();
    await logOut(page);
    await expect(page).toHaveURL('/demo/login');
  }
});
