import type { Locator, Page } from '@playwright/test';
import { cardDesignOf, cardExchangesOf } from '@sandbox/features/business-cards/records';
import { addMfaDevice, secondFactorsOf } from '@sandbox/features/mfa/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { personById } from '@sandbox/platform/people';
import { hideTabBriefly } from '../support/clock';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';

interface Form {
  name: string;
  path: string;
  open?: (page: Page) => Promise<unknown>;
  field: (page: Page) => Locator;
  /** Returns the text that the server has stored. */
  read: (demo: SandboxEvent) => string | null | undefined;
  write: (demo: SandboxEvent, text: string) => void;
  /** The stored text after one device has saved "Laptop", and then another device "Phone". */
  merged: string;
  /** How many times to click "Save". Set to 2 if the first click only shows the merged text. */
  saves?: number;
}

const { maya } = CAST;
const CONTACT = 7;
const box = (name: string) => (page: Page) => page.getByRole('textbox', { name });
const myDevice = (demo: SandboxEvent) => secondFactorsOf(demo, maya).devices[0] ?? addMfaDevice(demo, maya);
const contact = (demo: SandboxEvent) => findByIdOr404(cardExchangesOf(demo), CONTACT);

const FORMS: Form[] = [
  {
    name: 'profile',
    path: 'user/profile',
    field: box('Company'),
    read: (demo) => personById(demo, maya.id).company,
    write: (demo, text) => (personById(demo, maya.id).company = text),
    merged: 'Laptop / Phone',
    saves: 2,
  },
  {
    name: 'notes on a contact',
    path: 'user/business-cards',
    open: (page) => button(page, 'Notes').first().click(),
    field: box('Notes for'),
    read: (demo) => contact(demo).notes[maya.id],
    write: (demo, text) => (contact(demo).notes[maya.id] = text),
    merged: 'Laptop\n\nPhone',
  },
  {
    name: 'name of a device',
    path: 'user/account',
    open: (page) => button(page, 'Edit Device').click(),
    field: box('Device Name'),
    read: (demo) => myDevice(demo).device_name,
    write: (demo, text) => (myDevice(demo).device_name = text),
    merged: 'Laptop / Phone',
  },
];

for (const { name, path, open, field, read, write, merged, saves = 1 } of FORMS) {
  test(`${name}: a save merges the text with the text that another device has saved`, async ({ page, visit, demo }) => {
    write(demo, 'Old');
    await visit(`/demo/${path}`, { as: maya });
    await open?.(page);
    await expect(field(page)).toHaveValue('Old');
    write(demo, 'Laptop');
    await field(page).fill('Phone');
    for (let save = 0; save < saves; save++) await button(page, 'Save').click();
    await expect(page.getByText('changed elsewhere meanwhile').first()).toBeVisible();
    await expect.poll(() => read(demo)).toBe(merged);
  });
}

test('saving a business card keeps the colour and fields that another device has selected', async ({
  page,
  visit,
  demo,
}) => {
  const design = cardDesignOf(demo, personById(demo, maya.id));
  await visit('/demo/user/business-cards/edit', { as: maya });
  await expect(button(page, 'Teal')).toHaveAttribute('aria-pressed', 'true');
  design.background = 'red';
  await hideTabBriefly(page);
  await page.clock.runFor(2500);
  await expect(button(page, 'Red')).toHaveAttribute('aria-pressed', 'true');
  design.background = 'purple';
  design.social_fields = ['linkedin'];
  await button(page, 'Email').click();
  await button(page, 'Save Changes').click();
  await expect(page).toHaveURL('/demo/user/business-cards');
  expect(design).toMatchObject({ background: 'purple', social_fields: ['linkedin'] });
  expect(design.profile_fields).not.toContain('email');
});

test('notes on a contact that this device has just saved aren’t reported as another device’s change', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/user/business-cards', { as: maya });
  const saveResponse = Promise.withResolvers<undefined>();
  await page.route('**/business-cards/**', async (route) => {
    if (route.request().method() === 'GET') return route.continue();
    const response = await route.fetch();
    await saveResponse.promise;
    await route.fulfill({ response });
  });
  const open = () => button(page, 'Notes').first().click();
  const notes = box('Notes for')(page);
  await open();
  await notes.fill('Call Monday');
  await button(page, 'Save').click();
  await expect.poll(() => contact(demo).notes[maya.id]).toBe('Call Monday');
  await expect(notes).toBeHidden();

  const release = sandbox.traffic.hold('GET /api/apps/demo/me/business-cards/');
  await open();
  await notes.fill('Write instead');
  release();
  await hideTabBriefly(page);
  await page.clock.runFor(2500);
  saveResponse.resolve(undefined);
  await button(page, 'Save').click();
  await expect.poll(() => contact(demo).notes[maya.id]).toBe('Write instead');
  await expect(page.getByText('changed elsewhere')).toHaveCount(0);
});
