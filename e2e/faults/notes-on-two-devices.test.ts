import type { Page } from '@playwright/test';
import { notesOf } from '@sandbox/features/notes/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { hideTabBriefly } from '../support/clock';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';
import { navigateInApp } from '../support/navigation';
import { openTab } from '../support/tabs';

const TITLE = 'Trial first, consult after';
const text = (page: Page) => page.getByLabel('Write your notes here');

async function openNoteInTab(page: Page): Promise<void> {
  await openTab(page, 'Notes');
  await page.getByRole('tabpanel').getByRole('listitem').getByText(TITLE).click();
}

interface Screen {
  name: string;
  path: string;
  open?: (page: Page) => Promise<unknown>;
  save: (page: Page) => Promise<unknown>;
}

// prettier-ignore
const SCREENS: Screen[] = [
  { name: 'My Notes', path: 'note/3', save: (page) => button(page, 'Save').click() },
  {
    name: "the session's tab",
    path: 'modules/2/agenda/session/203',
    open: openNoteInTab,
    save: (page) => page.clock.fastForward(5000),
  },
];

for (const { name, path, open, save } of SCREENS) {
  test(`in ${name}, a note shows another device’s changes, and a save merges both texts`, async ({
    page: phone,
    visit,
    visitInSecondBrowser,
    sandbox,
    demo,
  }) => {
    const note = findByIdOr404(notesOf(demo), 3);
    note.body = 'Planters';
    await visit(`/demo/${path}`, { as: CAST.maya });
    await open?.(phone);
    await expect(text(phone)).toHaveValue('Planters');

    const laptop = await visitInSecondBrowser('/demo/note/3', { as: CAST.maya });
    const saveOnLaptop = async (body: string) => {
      await text(laptop).fill(body);
      await button(laptop, 'Save').click();
      await expect.poll(() => note.body).toBe(body);
    };
    await saveOnLaptop('Planters and paint');
    await hideTabBriefly(phone);
    await phone.clock.runFor(2500);
    await expect(text(phone)).toHaveValue('Planters and paint');

    await laptop.goto(`${sandbox.origin}/demo/note/3`);
    await phone.getByRole('textbox', { name: 'Note title' }).fill('Trial first');
    await text(phone).fill('Planters and paint, by June');
    await saveOnLaptop('Planters, paint and chairs');
    await save(phone);
    await expect(phone.getByText('changed elsewhere meanwhile').first()).toBeVisible();
    await expect
      .poll(() => note)
      .toMatchObject({
        title: 'Trial first',
        body: 'Planters, paint and chairs\n\nPlanters and paint, by June',
      });
  });
}

test('changes to another line of a note are merged while the user is typing, and the caret stays', async ({
  page,
  visit,
  demo,
}) => {
  const note = findByIdOr404(notesOf(demo), 3);
  note.body = 'Teh plan\nBses';
  await visit('/demo/note/3', { as: CAST.maya });
  await expect(text(page)).toHaveValue(note.body);
  await text(page).press('End');
  for (const key of ['ArrowLeft', 'ArrowLeft', 'ArrowLeft', 'u']) await text(page).press(key);

  note.body = 'Monday\nThe plan\nBses';
  await hideTabBriefly(page);
  await page.clock.runFor(2500);
  await expect(text(page)).toHaveValue('Monday\nThe plan\nBuses');
  await page.keyboard.type('i');
  await button(page, 'Save').click();
  await expect.poll(() => note.body).toBe('Monday\nThe plan\nBuises');
  await expect(page.getByText('changed elsewhere meanwhile')).toHaveCount(0);
});

test("a session's note opens with another device's changes, even if the list was loaded earlier", async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo/modules/2/agenda/session/203', { as: CAST.maya });
  await openTab(page, 'Notes');
  const row = page.getByRole('tabpanel').getByRole('listitem').getByText(TITLE);
  await expect(row).toBeVisible();
  findByIdOr404(notesOf(demo), 3).body = 'From the laptop';
  await page.clock.fastForward(60_000);
  await row.click();
  await expect(text(page)).toHaveValue('From the laptop');
});

test('a note that is edited right before another event opens is merged with another device’s text', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const note = findByIdOr404(notesOf(demo), 3);
  note.body = 'Planters';
  await visit('/demo/modules/2/agenda/session/203', { as: CAST.maya });
  await openNoteInTab(page);
  await expect(text(page)).toHaveValue('Planters');
  const release = sandbox.traffic.hold('GET /api/apps/demo/me/notes/');
  await text(page).fill('Planters by June');
  note.body = 'Planters and paint';
  await navigateInApp(page, '/tabs');
  await expect(text(page)).toHaveCount(0);
  release();
  await expect.poll(() => note.body).toBe('Planters and paint\n\nPlanters by June');
  await expect(page).toHaveURL(/\/tabs\/./);
});
