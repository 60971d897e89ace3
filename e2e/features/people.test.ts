import type { Page } from '@playwright/test';
import { companiesOf } from '@sandbox/features/companies/records';
import { peopleVisibilityOf } from '@sandbox/features/people/visibility';
import { customFieldGroupsOf, customValuesOf } from '@sandbox/features/profile/records';
import { trackingTagsOf } from '@sandbox/features/tracking/endpoints';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { peopleOf, personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { pullToRefresh } from '../support/pull-to-refresh';

const TRACKED = { 'demo-cookie-preferences': JSON.stringify({ cookies_dismissed: true, allow_analytics: true }) };

const rowsOf = (page: Page) => page.getByRole('list', { name: 'People' }).getByRole('listitem');
const button = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name, exact: true });

test("speakers appear in a grid on wide screens, and a speaker's page shows all that they share", async ({
  page,
  visit,
  demo,
}) => {
  findByIdOr404(customFieldGroupsOf(demo), 1).tooltip = 'For a chat over coffee';
  await visit('/demo/modules/3/people', { as: CAST.maya });
  const rows = rowsOf(page);
  const inFirstRow = () =>
    rows.evaluateAll((items: HTMLElement[]) => items.filter((item) => item.offsetTop === items[0]?.offsetTop).length);
  await expect.poll(inFirstRow).toBe(5);
  await expectAccessible(page);
  await page.setViewportSize({ width: 991, height: 800 });
  await expect.poll(inFirstRow).toBe(2);

  await rows.filter({ hasText: 'Dr Amara Mensah' }).click();
  await expect(page).toHaveTitle(/Amara Mensah/);
  await expect(page.getByRole('main').getByRole('heading', { level: 2 })).toContainText([
    'About',
    'Profile Card',
    'Agenda',
    'Networking',
    'Social Media',
    'Documents',
  ]);
  await expect(page.getByText('Ask me about: Rain gardens')).toBeVisible();
  await expect(page.getByText('Full conference pass')).toBeHidden();
  await button(page, 'For a chat over coffee').click();
  await expect(page.getByText('For a chat over coffee')).toBeVisible();
  await expect(page.locator('pv-person-footer').getByRole('button')).toContainText(['Video Call', 'Chat', 'Meeting']);
  await expect(button(page, 'Meeting')).toHaveCount(1);

  await page.setViewportSize({ width: 992, height: 800 });
  await expect(page.locator('pv-person-header').getByRole('button', { name: 'Meeting' })).toBeVisible();
  await expect(button(page, 'Meeting')).toHaveCount(1);
  await expectAccessible(page);

  await page.locator('pv-agenda-card').first().click();
  await expect(page).toHaveURL(/session\/\d+/);
});

test('a search accepts any characters, and names have only the parts that the event shows', async ({
  page,
  visit,
  demo,
}) => {
  personById(demo, 8).company = 'C++ & Co #1 100%';
  Object.assign(peopleVisibilityOf(demo), { last_name: false, title: false });
  await visit('/demo/modules/4/people');
  await expect(rowsOf(page)).toHaveCount(40);
  await expect(page.getByText('Offline')).toHaveCount(0);

  await page.getByRole('searchbox').fill('harpsichord');
  await expect(page.getByText('No results')).toBeVisible();
  await page.getByRole('searchbox').fill('C++ & #1 100%');
  await expect(rowsOf(page).getByRole('heading')).toHaveText(['Leila']);
  await expect(page.locator('.cdk-live-announcer-element')).toHaveText('1 result found');

  // The search must match even if an apostrophe, or the Unicode form of an accent, differs from the stored one.
  for (const [stored, typed] of [
    ["L'Oiseau", 'l’oiseau '],
    ['L’Oiseau', "l'oiseau"],
    ['Andre\u0301', 'andré'],
  ] as const) {
    personById(demo, 8).company = stored;
    await page.getByRole('searchbox').fill('harpsichord');
    await expect(page.getByText('No results')).toBeVisible();
    await page.getByRole('searchbox').fill(typed);
    await expect(rowsOf(page).getByRole('heading')).toHaveText(['Leila']);
  }

  await rowsOf(page).click();
  await expect(page.getByRole('heading', { level: 4 })).toHaveText('Leila');
  await expect(page).toHaveTitle(/Leila(?! Haddad)/);
  await expect(page.locator('pv-person-header-button')).toContainText(['Email', 'Phone', 'Website']);
  await expect(button(page, 'Chat')).toBeHidden();
});

test('a list of 10,000 people keeps three pages loaded, and scrolls without jumps or missing rows', async ({
  page,
  visit,
  sandbox,
}) => {
  for (const person of peopleOf(sandbox.event('large'))) person.device_ids = [`phone-${person.id}`];
  await visit('/large/modules/4/people', { as: CAST.maya });
  const rows = rowsOf(page);
  const cards = () =>
    rows
      .locator('.pv-card')
      .evaluateAll((all: HTMLElement[]) => all.map((card) => /pv-people-card-\d+/.exec(card.className)?.[0]));

  /** Scrolls to the first or last row, and checks that the row doesn't move when the next page loads. */
  async function reach(end: 'first' | 'last', offset: number) {
    const cardsBefore = await cards();
    const edge = page.locator(`.${cardsBefore.at(end === 'first' ? 0 : -1)}`);
    const release = sandbox.traffic.hold('/peoples/table/');
    await edge.evaluate((card) => card.scrollIntoView({ block: 'center' }));
    await expect.poll(() => sandbox.traffic.requests('/peoples/table/').at(-1)?.url).toContain(`offset=${offset}&`);
    const place = await edge.boundingBox();
    release();
    await expect.poll(cards).not.toEqual(cardsBefore);
    expect((await edge.boundingBox())?.y).toBeCloseTo(place?.y ?? NaN, -0.5);
  }

  await expect(rows).toHaveCount(40);
  for (const offset of [40, 80]) await reach('last', offset);
  const firstThreePages = await cards();
  for (const offset of [120, 160]) await reach('last', offset);
  await expect(rows).toHaveCount(120);
  await expect.poll(() => sandbox.presence.subscriptionCount).toBe(120);

  for (const offset of [40, 0]) await reach('first', offset);
  expect(await cards()).toEqual(firstThreePages);

  await page.getByRole('link', { name: 'Welcome' }).click();
  await expect.poll(() => sandbox.presence.subscriptionCount).toBe(0);
});

test('a person who logs in on another device appears as online, and can be called', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
}) => {
  personById(demo, CAST.tom.id).device_ids = ['toms-phone'];
  await visit('/demo/people/2', { as: CAST.maya });
  await expect(page.getByText('Offline')).toBeVisible();

  const tom = await visitInSecondBrowser('/demo', {
    as: CAST.tom,
    storage: { 'device-id': JSON.stringify({ $$_: 'toms-phone' }) },
  });
  await expect(page.getByText('Online', { exact: true })).toBeVisible();
  await waitForSubscribers(demo, { person: CAST.tom });

  const [call] = await Promise.all([page.waitForEvent('popup'), button(page, 'Video Call').click()]);
  await expect(call.getByText('You have joined the call.')).toBeVisible();
  await expect(tom.getByRole('dialog', { name: 'Incoming video call' })).toBeVisible();
});

test("a person's buttons follow the event's settings, and open their features", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/people/2', { as: CAST.maya });
  await waitForSubscribers(demo);

  sandbox.traffic.fail('/invite-to-call/');
  const [call] = await Promise.all([page.waitForEvent('popup'), button(page, 'Video Call').click()]);
  await expect(page.locator('pv-notification')).toBeVisible();
  await expect.poll(() => call.isClosed()).toBe(true);

  settingsOf(demo).enable_delegate_video_calls = false;
  demo.publish('app.update');
  await fastForwardUntil(page, (expectNow) => expectNow(button(page, 'Video Call')).toBeHidden());

  await button(page, 'Exchange business cards').click();
  await page.getByRole('button', { name: 'Send', exact: true }).click();
  await expect(page.getByText('Your exchange request has been sent successfully')).toBeVisible();
});

test("an attendee's texts can neither run scripts nor restyle the page", async ({ page, visit, demo }) => {
  const hostile = '<img src=x><iframe srcdoc="x"></iframe><style>body{display:none}</style><b>Kept</b>';
  const tom = personById(demo, CAST.tom.id);
  tom.about = `${hostile}<img src="${tom.app_picture}" alt="On my bike">`;
  for (const value of customValuesOf(demo))
    value.value = value.value.startsWith('http') ? 'javascript:scan()' : hostile;
  await visit('/demo/people/2');

  await expect(page.getByText('Kept', { exact: true })).toHaveCount(3);
  await expect(page.getByRole('img', { name: 'On my bike' })).toBeVisible();
  await expect(page.locator('.pv-rich-text :is(img:not([alt]), iframe, style)')).toHaveCount(0);
  await expect(page.getByText('javascript:scan()')).toBeVisible();
  await expect(page.getByRole('link', { name: 'javascript:scan()' })).toHaveCount(0);
});

test("a person's page that failed to load is retried without disturbing a user who types in the chat", async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  trackingTagsOf(demo).push({ id: 1, tag_type: 'gtag', token: 'G-ORGANISER' });
  await page.route(/googletagmanager/, (route) => route.fulfill({ contentType: 'text/javascript', body: '' }));
  await visit('/demo/modules/3/people', { as: CAST.maya, storage: TRACKED });
  const reportedToGoogle = () => page.evaluate<string>('JSON.stringify(window.dataLayer ?? [])');
  await expect.poll(reportedToGoogle).toContain('G-ORGANISER');
  const speaker = rowsOf(page).filter({ hasText: 'Dr Amara Mensah' });
  await speaker.waitFor();
  // Wait until the app has added the page to its history, 300 ms after the last navigation.
  await page.clock.runFor(300);

  const { id } = peopleOf(demo).find(({ first_name }) => first_name === 'Amara') ?? { id: 0 };
  const failing = new RegExp(`^GET .*/peoples/${id}/`);
  const endFault = sandbox.traffic.fail(failing);
  await speaker.click();
  await expect(button(page, 'Try again')).toBeVisible();
  const reportedBefore = await reportedToGoogle();

  await page.getByRole('button', { name: 'Chat', exact: true }).click();
  const popup = page.getByRole('dialog', { name: 'Messages' });
  await popup.getByRole('button', { name: /Tom Lindqvist/ }).click();
  const message = popup.getByRole('textbox', { name: 'Message' });
  await expect(message).toBeFocused();
  const failures = () => sandbox.traffic.requests(failing).length;
  for (const word of ['Shall ', 'we ', 'meet ']) {
    const failuresBefore = failures();
    await page.keyboard.type(word);
    // The delay before an automatic retry starts only after the response to the last request. So move the clock on
    // until a new request arrives.
    await expect(async () => {
      await page.clock.fastForward(60_000);
      await expect.poll(failures, { timeout: 1000 }).toBeGreaterThan(failuresBefore);
    }).toPass({ timeout: 15_000 });
  }
  endFault();
  await expect(async () => {
    await page.clock.fastForward(60_000);
    await expect(page.getByRole('heading', { name: 'Dr Amara Mensah' })).toBeVisible({ timeout: 2000 });
  }).toPass({ timeout: 15_000 });
  await page.keyboard.type('at noon?');
  await expect(message).toHaveValue('Shall we meet at noon?');
  expect(await reportedToGoogle()).toBe(reportedBefore);

  await page.getByRole('button', { name: 'Navigation Back' }).click();
  await expect(speaker).toBeVisible();
  await expect(page.getByRole('button', { name: 'Navigation Back' })).toBeHidden();
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test("the user's own page has private fields but no contact buttons, and an unknown person is not found", async ({
    page,
    visit,
  }) => {
    await visit('/demo/people/1', { as: CAST.maya });
    await expect(page.getByText('Ticket: Full conference pass')).toBeVisible();
    await expect(page.locator('pv-person-footer')).toBeHidden();
    await expect(page.getByText('Profile Card')).toBeHidden();
    await expectAccessible(page);

    await visit('/demo/people/99999');
    await expect(page).toHaveURL(/\/demo\/404/);
  });

  test("a person's and a company's buttons open the chat and the meeting form", async ({ page, visit, demo }) => {
    await visit('/demo/people/8', { as: CAST.maya });
    await button(page, 'Meeting').click();
    await expect(page.locator('pv-meeting-form').getByRole('listitem')).toHaveText([/Leila Haddad/]);
    await page.goto('/demo/company/2');
    await button(page, 'Schedule Meeting').click();
    await expect(page.locator('pv-meeting-form')).toContainText(findByIdOr404(companiesOf(demo), 2).company_name);

    for (const [path, peer] of [
      ['people/8', 'Leila Haddad'],
      ['company/2', 'Nikolai Sokolov'],
    ]) {
      await page.goto(`/demo/${path}`);
      await button(page, 'Chat').click();
      await expect(page).toHaveURL(/chat\/\d+/);
      await expect(page.getByRole('heading', { name: peer })).toBeVisible();
    }
  });

  test('a pull to refresh loads a list that failed to load', async ({ page, visit, sandbox }) => {
    sandbox.traffic.fail('/peoples/table/', { times: 1 });
    await visit('/demo/modules/3/people');
    await expect(page.locator('pv-no-data')).toBeVisible();
    await expect(page.getByText('No results')).toBeHidden();

    await pullToRefresh(page);
    await expect(rowsOf(page)).toHaveCount(24);
  });
});
