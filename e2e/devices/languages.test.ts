import german from '@assets/i18n/de.json' with { type: 'json' };
import type { Locator } from '@playwright/test';
import { feedPostsOf } from '@sandbox/features/activity-feed/records';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { htmlPagesOf } from '@sandbox/features/html/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { settingsOf } from '@sandbox/platform/settings';
import { expect, test } from '../support/journey';
import { navigateInApp } from '../support/navigation';

test.use({ serviceWorkers: 'allow' });

test('a language’s texts are fetched only when the user selects that language', async ({ page, visit, sandbox }) => {
  const fetched = () => new Set(sandbox.fileTraffic.requests(/\/i18n\/(?!en\.)/).map(({ url }) => url));
  await visit('/demo/modules/2/agenda', { as: CAST.maya });
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.getByRole('button', { name: 'Profile', exact: true }).click();
  await page.getByRole('button', { name: 'Change Language' }).click();
  expect([...fetched()]).toEqual([]);

  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await page.getByRole('button', { name: 'Select', exact: true }).click();

  await expect(page.getByRole('button', { name: german.AGENDA_DOWNLOAD_FULL })).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
  expect([...fetched()]).toEqual(['/assets/i18n/de.json']);
});

test('the emoji picker finds emoji by their names in the app’s language', async ({ page, visit, demo }) => {
  settingsOf(demo).languages = [{ language_code: 'de', title: 'Deutsch' }];
  await visit('/demo/modules/2/agenda/session/203', { as: CAST.maya });
  await page.getByRole('tab', { name: 'Chat' }).click();
  await page.getByRole('button', { name: german.AGENDA_SESSION_CHAT_TAB_EMOJI_BUTTON }).click();
  await page.getByRole('combobox', { name: german.SHARED_SEARCH }).fill('fahrrad');
  await expect(page.getByRole('option', { name: /Fahrrad/ }).first()).toBeVisible();
});

/** Runs in the page: wraps each text node as Chromium's translation does, but adds brackets instead of translating. */
function translatePage(): void {
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const texts: Node[] = [];
  while (walker.nextNode()) if (walker.currentNode.textContent?.trim()) texts.push(walker.currentNode);
  const createWrapper = () => document.createElementNS('http://www.w3.org/1999/xhtml', 'font');
  for (const text of texts) {
    const wrapper = createWrapper();
    wrapper.append(createWrapper());
    wrapper.firstElementChild?.append(`[${text.textContent}]`);
    text.parentNode?.replaceChild(wrapper, text);
  }
}

test('a page that the browser has translated keeps its icons, and still updates', async ({ page, visit }) => {
  await visit('/demo/modules/2/agenda', { as: CAST.maya });
  const day = page.getByRole('heading', { level: 2 });
  await expect(day).toHaveText('Wednesday, 10 June 2026');
  await page.clock.runFor(3000);
  await page.evaluate(translatePage);
  await expect(day).toHaveText(/^\[.*10 June 2026.*\]$/);
  await expect(page.locator('.material-icons font')).toHaveCount(0);

  await page.getByRole('button', { name: 'Go to next date' }).click();
  await expect(day).toHaveText('Thursday, 11 June 2026');
});

test('in a right-to-left event, times and English texts still read from left to right', async ({
  page,
  visit,
  demo,
}) => {
  const settings = settingsOf(demo);
  settings.languages = settings.languages.filter(({ language_code }) => language_code === 'ar');
  findByIdOr404(sessionsOf(demo), 203).title = 'Whose streets?';
  htmlPagesOf(demo).set(
    MODULE_IDS.home,
    `<div><div dir="ltr"><p>Parking</p></div><div dir="rtl"><p>Pelvaro ترحب بكم</p></div><p>Veloway تشتري Tessera</p>
    <p>Are we live?</p><p>الطوارئ <a href="tel:+966501234567">+966 50 123 4567</a></p>
    ${['First', 'Second'].map((name) => `<div style="display: inline-block; width: 30%">${name} column</div>`).join(' ')}</div>`,
  );

  /** Returns whether the parts are drawn in the given order from left to right. */
  const isLeftToRight = (text: Locator, parts: string[]) =>
    text.evaluate((element, orderedParts) => {
      const lefts = orderedParts.map((part) => {
        const textNodes = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
        while (textNodes.nextNode()) {
          const start = textNodes.currentNode.textContent?.indexOf(part) ?? -1;
          if (start < 0) continue;
          const range = document.createRange();
          range.setStart(textNodes.currentNode, start);
          range.setEnd(textNodes.currentNode, start + part.length);
          return range.getBoundingClientRect().left;
        }
        return NaN;
      });
      return lefts.every((left, index) => index === 0 || left > (lefts[index - 1] ?? NaN));
    }, parts);

  Object.assign(feedPostsOf(demo)[0] ?? {}, { text: 'هاتفي +966 50 123 4567 فقط' });

  await visit('/demo/modules/2/agenda', { as: CAST.maya });
  const session = page.locator('pv-agenda-card').filter({ hasText: 'Whose streets?' });
  await expect(session).toBeVisible();
  expect(await isLeftToRight(session, ['10:00', '11:00'])).toBe(true);
  expect(await isLeftToRight(session, ['Whose', '?'])).toBe(true);

  await navigateInApp(page, '/demo/modules/6/feed');
  const posted = page.locator('time').filter({ hasText: 'minutes ago' }).first();
  await expect(posted).toBeVisible();
  expect(await isLeftToRight(posted, ['1', 'minutes', 'ago'])).toBe(true);

  const post = page.getByRole('article').first();
  expect(await isLeftToRight(post, ['فقط', '+966', '50', '4567', 'هاتفي'])).toBe(true);
  const comment = post.getByRole('textbox');
  await comment.fill('Is it open?');
  await expect(comment).toHaveCSS('direction', 'ltr');
  await expect(comment).toHaveCSS('text-align', /right$/);

  await navigateInApp(page, '/demo/user/meetings');
  const today = page.getByRole('strong').filter({ hasText: '14:00' });
  await expect(today).toBeVisible();
  expect(await isLeftToRight(today, ['14:00', '14:30'])).toBe(true);

  await navigateInApp(page, '/demo/info-page/3');
  await expect(page.getByRole('heading', { name: 'Moving around' })).toHaveCSS('text-align', 'right');
  expect(await isLeftToRight(page.getByRole('listitem').filter({ hasText: 'Quiet Room' }), ['all day', '.'])).toBe(
    true,
  );
  expect(await isLeftToRight(page.getByRole('paragraph').filter({ hasText: 'help desk' }), ['Tell', '.'])).toBe(true);

  await navigateInApp(page, '/demo/modules/1/html');
  const main = page.getByRole('main');
  await expect(main).toContainText('Parking');
  expect(await isLeftToRight(main, ['Parking', 'Second column', 'First column'])).toBe(true);
  expect(await isLeftToRight(main, ['ترحب', 'Pelvaro'])).toBe(true);
  expect(await isLeftToRight(main, ['Tessera', 'تشتري', 'Veloway'])).toBe(true);
  expect(await isLeftToRight(main, ['Are', '?'])).toBe(true);
  expect(await isLeftToRight(main, ['+966', '50', '4567', 'الطوارئ'])).toBe(true);
});
