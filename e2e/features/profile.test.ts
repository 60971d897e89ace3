import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { expect, expectAccessible, test } from '../support/journey';
import { button, field } from '../support/locators';
import { logIn, logOut } from '../support/login-steps';

const { maya, tom } = CAST;
const PROFILE = '/demo/user/profile';

test('only the changed details, custom fields and links are saved', async ({ page, visit, sandbox }) => {
  await visit(PROFILE, { as: maya });
  await expect(page.getByText('Next step: Fill out your title')).toBeVisible();
  await expect(field(page, 'Ticket')).toBeDisabled();
  await expect(page.getByText('Invoice reference')).toBeHidden();

  await field(page, 'Title').fill('Dr');
  await field(page, 'Address').fill('4 Quayside, Glasgow');
  await expect(page.getByText('100%')).toBeVisible();
  await field(page, 'Write something about yourself').fill('I design school streets.');
  await field(page, 'Ask me about').fill('Play streets');
  await field(page, 'Dietary requirements').fill('No nuts');
  await field(page, 'Instagram').clear();
  await field(page, 'Twitter').fill('@mayaplans');
  await field(page, 'Website').fill('maya.example');
  await button(page, 'Save').click();
  await expect(page.getByText('URL Must start with http/https')).toBeVisible();
  await expect(field(page, 'Website')).toBeFocused();
  await expectAccessible(page);

  await field(page, 'Website').fill('www.maya.example ');
  await button(page, 'Save').click();
  await expect(page.getByText('Profile updated!')).toBeVisible();
  const writes = sandbox.traffic.requests(/^(?!GET).*(profile|social|custom)/);
  expect(writes.map(({ method, url }) => `${method} ${url.split('/')[4] ?? ''}`).sort()).toEqual([
    'DELETE social-info',
    'PATCH custom-values',
    'PATCH edit-profile',
    'POST custom-values',
    'POST social-info',
  ]);
  expect(writes.find(({ url }) => url.includes('/edit-profile/'))?.body).toMatchObject({ website: 'www.maya.example' });

  await page.reload();
  await expect(field(page, 'Write something about yourself')).toHaveText('I design school streets.');
  await expect(field(page, 'Dietary requirements')).toHaveValue('No nuts');
  await expect(field(page, 'Twitter')).toHaveValue('@mayaplans');
  await expect(field(page, 'Website')).toHaveValue('www.maya.example');
  await expect(field(page, 'Instagram')).toHaveValue('');
});

test('each cell of a pasted table becomes a paragraph', async ({ page, visit }) => {
  await visit(PROFILE, { as: maya });
  const about = field(page, 'Write something about yourself');
  await about.clear();
  await about.evaluate((editor) => {
    const clipboardData = new DataTransfer();
    const table =
      '<table><colgroup><col></colgroup><tr><th>€ 142</th><td><p>300 m</p></td></tr>\n<tr><td>Oslo</td></tr></table>';
    clipboardData.setData('text/html', table);
    editor.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }));
  });
  await expect(about.getByRole('paragraph')).toHaveText(['€ 142', '300 m', 'Oslo']);
});

test('a partly failed save shows an error and keeps the edits, and the next save sends only the rest', async ({
  page,
  visit,
  sandbox,
}) => {
  sandbox.traffic.fail('POST /api/apps/demo/custom-values/', { times: 1 });
  await visit(PROFILE, { as: maya });
  await field(page, 'Dietary requirements').fill('No nuts');
  await field(page, 'Twitter').fill('@mayaplans');
  await button(page, 'Save').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(page.getByText('Profile updated!')).toBeHidden();

  const leave = () => page.getByRole('link', { name: 'Documents' }).click();
  await leave();
  await button(page, 'Cancel').click();
  await expect(field(page, 'Dietary requirements')).toHaveValue('No nuts');

  await button(page, 'Save').click();
  await expect(page.getByText('Profile updated!')).toBeVisible();
  expect(sandbox.traffic.requests('POST /api/apps/demo/social-info/')).toHaveLength(1);
  await leave();
  await expect(page).toHaveURL(/\/document/);
});

test('a save keeps the fields that have changed on the server meanwhile', async ({ page, visit, demo, sandbox }) => {
  const person = personById(demo, maya.id);
  await visit(PROFILE, { as: maya });
  await field(page, 'Title').fill('Dr');
  person.company = 'Quayside Studio';
  const saved = page.getByText('Profile updated!');
  await button(page, 'Save').click();
  await expect(saved).toBeVisible();
  await expect(field(page, 'Company')).toHaveValue('Quayside Studio');
  await page.clock.fastForward(10_000);
  await expect(saved).toHaveCount(0);

  await field(page, 'Title').clear();
  await button(page, 'Save').click();
  await expect(saved).toBeVisible();
  const patches = sandbox.traffic.requests('PATCH /api/apps/demo/edit-profile/');
  expect(patches.map(({ body }) => body)).toEqual([{ title: 'Dr' }, { title: '' }]);
});

test('a save with a lost response causes no conflict, and a logout during a save asks first', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const person = personById(demo, maya.id);
  await visit(PROFILE, { as: maya });
  sandbox.traffic.fail('PATCH /api/apps/demo/edit-profile/', { status: 504, afterProcessing: true, times: 1 });
  await field(page, 'Company').fill('Quayside Studio');
  await button(page, 'Save').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  expect(person.company).toBe('Quayside Studio');

  await field(page, 'Company').fill('Harbour Works');
  const release = sandbox.traffic.hold('GET /api/apps/demo/edit-profile/');
  await button(page, 'Save').click();
  await logOut(page);
  await button(page.getByRole('alertdialog', { name: 'Unsaved Changes' }), 'Cancel').click();
  release();
  await expect(page.getByText('Profile updated!')).toBeVisible();
  expect(person.company).toBe('Harbour Works');
});

test('the user crops and uploads a new picture, and a save waits for the upload', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const person = Object.assign(personById(demo, maya.id), { app_picture: null });
  const release = sandbox.traffic.hold('/images/from-temp-url/');
  await visit(PROFILE, { as: maya });
  const choosing = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'Upload a Profile Image' }).click();
  await (await choosing).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() });
  await button(page, 'Upload').click();
  await expect(page.getByText('Uploading...')).toBeVisible();
  await button(page, 'Save').click();
  await expect(button(page, 'Save')).toHaveAttribute('aria-busy', 'true');
  release();
  await expect(page.getByText('Profile updated!')).toBeVisible();
  expect(person.app_picture).toMatch(/^http/);
});

test('a profile that fails to load shows an error instead of the spinner', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail('/custom-values/');
  await visit(PROFILE, { as: maya });
  await expect(page.locator('pv-user-profile-page').getByText('Something went wrong')).toBeVisible();
  await expect(page.getByRole('progressbar')).toBeHidden();
});

async function expectTomsProfile(page: Page): Promise<void> {
  await expect(page).toHaveURL(/\/modules\/1\//);
  await button(page, 'Profile').click();
  await page.getByText('Edit Profile').click();
  await expect(field(page, 'First Name')).toHaveValue('Tom');
  await expect(field(page, 'Twitter')).toHaveValue('tomlindqvist');
}

test('a logout asks before it discards edits, and the next user doesn’t see them', async ({ page, visit }) => {
  await visit(PROFILE, { as: maya });
  await field(page, 'Twitter').fill('@mayaplans');
  const question = page.getByRole('alertdialog', { name: 'Unsaved Changes' });
  await logOut(page);
  await button(question, 'Cancel').click();
  await expect(field(page, 'Twitter')).toHaveValue('@mayaplans');
  await logOut(page);
  await button(question, 'Confirm').click();
  await logIn(page, tom.email);
  await expectTomsProfile(page);
});

test('if the login expires during a save, the next user doesn’t see the edits', async ({ page, visit, sandbox }) => {
  await visit(PROFILE, { as: maya });
  await field(page, 'Twitter').fill('@mayaplans');
  const release = sandbox.traffic.hold(/^(?!GET).*social-info/);
  await button(page, 'Save').click();
  await expect.poll(() => sandbox.traffic.requests(/^(?!GET).*social-info/)).toHaveLength(1);
  sandbox.logins.revokeAll();
  release();
  await expect(page.getByText('Your current session has expired.')).toBeVisible();
  await logIn(page, tom.email);
  await expectTomsProfile(page);
});
