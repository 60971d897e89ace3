import type { Page } from '@playwright/test';
import { totp } from '@sandbox/features/mfa/totp';
import { CAST, PASSWORD } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import { expect, expectAccessible, test } from '../support/journey';
import { button, field } from '../support/locators';
import { dismissAlertDialog, typeSecurityCode } from '../support/login-steps';
import { tryAgain } from '../support/try-again';

const { maya } = CAST;
const NO_DEVICE = 'You currently do not have a 2FA device set up';

const press = (page: Page, row: string) => page.getByRole('group', { name: row }).getByRole('button').click();

test('the user adds, renames and deletes a 2FA device', async ({ page, visit, sandbox }) => {
  await visit('/demo/user/account', { as: maya });
  await button(page, 'Add Device').click();
  const key = await page.getByRole('code').innerText();
  await expectAccessible(page);
  await button(page, 'Enter code').click();
  await button(page, 'Back').click();
  await expect(page.getByRole('code')).toHaveText(key);
  await button(page, 'Enter code').click();
  await typeSecurityCode(page, 'abcdef');
  await button(page, 'Confirm').click();
  await dismissAlertDialog(page, 'That code is not correct');
  // After a rejected code, the field for the first character has the focus again, so the next code can be typed
  // immediately.
  await page.keyboard.type(totp(key, sandbox.now().toMillis()));
  // The user closes the dialog before the response arrives.
  const release = sandbox.traffic.hold('/calibrate/', { afterProcessing: true });
  await page.keyboard.press('Enter');
  await expect(button(page, 'Confirm')).toHaveAttribute('aria-busy', 'true');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  release();
  await expect(page.getByText('6/10/26')).toBeVisible();
  await expect(button(page, 'Add Device')).toBeHidden();

  await button(page, 'Edit Device').click();
  await field(page, 'Device Name').fill('Work phone');
  await button(page, 'Save').click();
  await expect(page.getByRole('definition').first()).toHaveText('Work phone');
  await expectAccessible(page);

  await button(page, 'Delete Device').click();
  await button(page, 'Confirm').click();
  await expect(page.getByText(NO_DEVICE)).toBeVisible();
});

test('the privacy and notification dialogs show the stored settings, and save changes', async ({
  page,
  visit,
  demo,
}) => {
  const person = Object.assign(personById(demo, maya.id), {
    chat_enabled: false,
    accepts_video_calls: false,
    in_app_notification_preference: 'no_notifications',
  });
  settingsOf(demo).enable_delegate_video_calls = false;
  await visit('/demo/user/account', { as: maya });

  await press(page, 'Change your privacy settings');
  await expect(page.getByRole('checkbox')).toHaveCount(4);
  await expect(page.getByRole('checkbox', { name: 'Chat Messaging' })).not.toBeChecked();
  await page.getByRole('checkbox', { name: 'Profile Visible In App' }).uncheck();
  await button(page, 'Ok').click();
  await expect.poll(() => person).toMatchObject({ show_in_people_modules: false, accepts_video_calls: false });

  await press(page, 'Change your notification settings');
  await page.getByRole('checkbox', { name: 'Receive email notifications' }).uncheck();
  await expectAccessible(page);
  await button(page, 'Ok').click();
  await expect
    .poll(() => person)
    .toMatchObject({ in_app_notification_preference: 'silent_notifications', receive_automated_emails: false });
});

test('the user requests their data with the password, and deleting the data logs them out', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/user/account', { as: maya });
  for (const [password, message] of [
    ['wrong', 'Your password was incorrect.'],
    [PASSWORD, 'You should shortly receive an email'],
  ] as const) {
    await button(page, 'Request').click();
    await field(page, 'Password').fill(password);
    await button(page, 'Confirm').click();
    await dismissAlertDialog(page, message);
  }

  sandbox.traffic.fail('/forget-me/', { times: 1 });
  await button(page, 'Delete').click();
  await button(page, 'Confirm').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();

  await button(page, 'Delete').click();
  await button(page, 'Confirm').click();
  await dismissAlertDialog(page, 'Your data will be deleted after 24 hours');
  await expect(page).toHaveURL('/demo/login');
});

test('a failed list of 2FA devices shows an error and a retry, not "no device"', async ({ page, visit, sandbox }) => {
  const endFault = sandbox.traffic.fail('/mfa-devices/');
  await visit('/demo/user/account', { as: maya });
  await expect(page.getByRole('group', { name: '2-Factor' })).toContainText('Something went wrong');
  await expect(page.getByText(NO_DEVICE)).toBeHidden();
  endFault();
  await tryAgain(page);
  await expect(page.getByText(NO_DEVICE)).toBeVisible();
});
