import { feedPostsOf } from '@sandbox/features/activity-feed/records';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { companiesOf } from '@sandbox/features/companies/records';
import { CAST } from '@sandbox/platform/cast';
import { settingsOf } from '@sandbox/platform/settings';
import { allowClipboard } from '../support/chromium-tools';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { openViaEmptyPage } from '../support/navigation';
import { openTab } from '../support/tabs';

test('with the keyboard alone, a user can search a list and copy a person’s website', async ({ page, visit }) => {
  await allowClipboard(page);
  await visit('/demo/modules/4/people', { as: CAST.maya });
  await page.getByRole('searchbox').pressSequentially('Lindqvist');
  await expect(page.getByRole('main').getByRole('listitem')).toHaveText([/Tom Lindqvist/]);
  await page.getByRole('main').getByRole('listitem').locator('a, button').first().press('Enter');

  const opener = page.getByRole('button', { name: 'Website', exact: true });
  const popover = page.getByRole('dialog', { name: 'Website' });
  await opener.press('Enter');
  await expect(popover).toBeFocused();
  await expectAccessible(page);
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');

  await expect(page.getByText('Website copied to clipboard')).toBeVisible();
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/^https?:/);
  await expect(opener).toBeFocused();
});

test('with the keyboard alone, a user can mention a person in a chat, and open and close an author’s details', async ({
  page,
  visit,
}) => {
  await visit('/demo/modules/2/agenda/session/205', { as: CAST.maya });
  const field = page.getByLabel('Say something...');
  const dialog = page.getByRole('dialog');

  await field.pressSequentially('Thanks @');
  await expect(dialog.getByRole('searchbox')).toBeFocused();
  await page.keyboard.type('Lindqvist');
  await expect(dialog.getByRole('button')).toHaveText([/Tom Lindqvist/]);
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(field).toHaveValue('Thanks @Tom Lindqvist');
  await expect(field).toBeFocused();
  await page.keyboard.press('Enter');

  const author = page.getByTitle('Show more details of Maya');
  await author.press('Enter');
  await expect(dialog).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  await expect(author).toBeFocused();
});

test('every multi-line field grows and shrinks with its text', async ({ page, visit }) => {
  const fields: [path: string, label: string, tab?: string][] = [
    ['modules/6/feed/2', 'Write a comment...'],
    ['chat/1', 'Message'],
    ['modules/2/agenda/session/205', 'Say something...'],
    ['modules/2/agenda/session/203', 'Write a question...', 'Q&A'],
    ['note/3', 'Write your notes here'],
  ];
  await visit('/demo/user', { as: CAST.maya });
  for (const [path, label, tab] of fields)
    await test.step(label, async () => {
      await openViaEmptyPage(page, path);
      if (tab) await openTab(page, tab);
      const field = page.getByRole('main').getByRole('textbox', { name: label }).last();
      const height = () => field.evaluate((area) => area.clientHeight);
      await field.fill('');
      const empty = await height();
      await field.fill('line\n'.repeat(12));
      await expect.poll(height).toBeGreaterThan(empty);
      await field.fill('');
      await expect.poll(height).toBe(empty);
    });
});

test('the browser can play each sound', async ({ page, visit }) => {
  await visit('/demo');
  for (const name of ['incoming-alert', 'incoming-chat', 'incoming-call']) {
    const peakLevel = await page.evaluate(async (url) => {
      const file = await (await fetch(url)).arrayBuffer();
      const sound = await new OfflineAudioContext(1, 1, 44_100).decodeAudioData(file);
      return sound.getChannelData(0).reduce((peak, sample) => Math.max(peak, sample));
    }, `/assets/sounds/${name}.mp3`);
    expect(peakLevel, name).toBeGreaterThan(0.1);
  }
});

test('images that no longer exist on the server are removed from the page', async ({
  page,
  visit,
  demo,
  expectedErrors,
}) => {
  expectedErrors.push(/404/);
  const missingImage = '/pictures/gone.png';
  settingsOf(demo).theme.banner_image = missingImage;
  for (const company of companiesOf(demo)) company.logo = missingImage;
  for (const session of sessionsOf(demo)) session.tile_image = missingImage;
  for (const post of feedPostsOf(demo)) post.photo &&= missingImage;

  await visit('/demo', { as: CAST.maya });
  for (const [path, shown] of [
    ['modules/2/agenda', 'pv-agenda-card'],
    ['modules/6/feed', '.post__text'],
    ['company/1', 'pv-company-detail-header'],
  ] as const) {
    await openViaEmptyPage(page, path);
    await expect(page.locator(shown).first()).toBeVisible();
    await expect(page.locator(`img[src*="${missingImage}"]`)).toHaveCount(0);
  }
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('users can select content, but not the texts of the toolbar, buttons and tabs', async ({ page, visit }) => {
    const places: [path: string, read: string, tapped: string][] = [
      ['info-page/2', '.pv-rich-text p', 'pv-toolbar button'],
      ['company/1', 'pv-company-detail-address bdi', 'pv-company-detail-address button'],
      ['chat/1', '[role=log] p', 'pv-toolbar bdi'],
      ['user/meetings', 'article h2', 'pv-meeting-list .tabs span'],
    ];
    const selects = (selector: string) =>
      page
        .locator(selector)
        .first()
        .evaluate((element) => getComputedStyle(element).userSelect);

    await visit('/demo', { as: CAST.maya });
    for (const [path, read, tapped] of places) {
      await openViaEmptyPage(page, path);
      expect([await selects(read), await selects(tapped)], path).toEqual(['auto', 'none']);
    }
  });
});
