import type { Page } from '@playwright/test';
import { notesOf } from '@sandbox/features/notes/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { button } from '../support/locators';

const NOTES = '/demo/user/notes';
const rows = (page: Page) => page.getByRole('main').getByRole('listitem');

test('a new note keeps its text and its image when its page closes and when a save fails', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit(NOTES, { as: CAST.maya });
  await expect(rows(page)).toHaveText([/Trial first.*Jun 10 \/ 10:00AM - 11:00AM/, /People to follow/, /Figures/]);
  await expectAccessible(page);
  await page.clock.fastForward(1000);
  await button(page, 'Add').click();

  const title = page.getByRole('textbox', { name: 'Note title' });
  await expect(title).toHaveValue('General Note');
  await title.clear();
  await button(page, 'Save').click();
  await expect(page.getByText('Required')).toBeVisible();

  await title.fill('Expo floor');
  const text = page.getByLabel('Write your notes here');
  await text.fill('Permeable paving at stand 12');
  await page.goBack();
  await rows(page).filter({ hasText: 'Expo floor' }).click();
  await expect(title).toHaveValue('Expo floor');
  await expect(text).toHaveValue('Permeable paving at stand 12');

  const addImage = async () => {
    const choosing = page.waitForEvent('filechooser');
    await button(page, 'Add Image').click();
    await (await choosing).setFiles({ name: 'stand.png', mimeType: 'image/png', buffer: await page.screenshot() });
  };
  const releaseUploads = sandbox.traffic.hold('/get-upload-url/');
  await addImage();
  await expect(button(page, 'Save')).toBeDisabled();
  await button(page, 'Cancel').click();
  await expect(button(page, 'Save')).toBeEnabled();
  releaseUploads();
  await addImage();
  await expect(button(page, 'View image 1')).toBeVisible();
  await expectAccessible(page);

  sandbox.traffic.fail('PATCH', { times: 1 });
  await button(page, 'Save').click();
  await expect(page.getByText('There has been a problem saving the note').first()).toBeVisible();
  const release = sandbox.traffic.hold('PATCH');
  await button(page, 'Save').click();
  // While the note is being saved, its fields are inert. New input would be lost when the page closes.
  await expect(page.locator('[inert] :is(textarea, pv-upload-image)')).toHaveCount(2);
  release();
  await expect(rows(page).first()).toContainText('Expo floor');
  expect(notesOf(demo).at(-1)).toMatchObject({ body: 'Permeable paving at stand 12', images: [expect.any(String)] });
});

test('unsaved changes are marked in the list and in the note, and can be discarded', async ({ page, visit, demo }) => {
  await visit('/demo/note/3', { as: CAST.maya });
  const title = page.getByRole('textbox', { name: 'Note title' });
  const stored = findByIdOr404(notesOf(demo), 3).title;
  await expect(title).toHaveValue(stored);
  await title.fill('Half a thought');
  await expect(page.getByText('Unsaved Changes')).toBeVisible();
  await page.goto(NOTES);
  await rows(page).filter({ hasText: 'Unsaved Changes' }).getByText('Half a thought').click();

  await button(page, 'Discard changes').click();
  await button(page, 'Confirm').click();
  await expect(title).toHaveValue(stored);
  await expect(page.getByText('Unsaved Changes')).toHaveCount(0);
  await page.goBack();
  await expect(rows(page).filter({ hasText: stored })).toBeVisible();
  await expect(page.getByText('Unsaved Changes')).toHaveCount(0);
});

test('an image is viewed and removed, and the note links to its session', async ({ page, visit, demo }) => {
  await visit('/demo/note/3', { as: CAST.maya });
  await expect(page).toHaveTitle(/Trial first/);
  await expect(page.getByRole('textbox', { name: 'Note title' })).toHaveValue(/Trial first/);
  await button(page, 'View image 1').click();
  await button(page, 'Close').click();
  await expect(page.getByRole('dialog')).toBeHidden();

  // After the first click, the next image moves under the pointer. The second click must not remove that image, too.
  await button(page, 'Remove image 1').dblclick();
  await expect(button(page, 'View image 2')).toBeHidden();
  expect(findByIdOr404(notesOf(demo), 3).images).toHaveLength(1);
  await button(page, 'Go to agenda').click();
  await expect(page).toHaveURL(/session\/203/);
});

test("another user's note opens the not-found page, and a failed list does not say that there are no notes", async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/note/1', { as: CAST.tom });
  await expect(page).toHaveURL(/\/404/);
  sandbox.traffic.fail('/me/notes/');
  await visit(NOTES);
  await expect(page.getByRole('main').getByText('Something went wrong')).toBeVisible();
  await expect(page.getByText('You have no notes')).toBeHidden();
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('notes can be deleted individually and by tab, and sent by e-mail', async ({ page, visit, sandbox }) => {
    await visit(NOTES, { as: CAST.maya });
    await expect(rows(page)).toHaveText([/Trial first/, /People to follow/, /Figures/]);
    await button(page, 'Delete').click();
    await page.getByRole('checkbox', { name: /Figures/ }).check();
    await expectAccessible(page);
    await button(page, 'Delete Selected').click();
    await button(page, 'Confirm').click();
    await expect(rows(page)).toHaveCount(2);

    await button(page, 'General').click();
    await button(page, 'Delete').click();
    await button(page, 'Delete all').click();
    await expect(page.getByText('delete the selected notes')).toBeVisible();
    await button(page, 'Confirm').click();
    await expect(page.getByText('You have no notes')).toBeVisible();
    await button(page, 'ALL').click();
    await expect(rows(page)).toHaveText([/Trial first/]);
    await expectAccessible(page);

    await button(page, 'Email').click();
    await expect(page.getByText('An email containing your notes').first()).toBeVisible();
    expect(sandbox.outbox).toMatchObject([{ to: CAST.maya.email, body: expect.stringContaining('Trial first') }]);
    await page.clock.fastForward(10_000);
  });
});
