import { sessionsOf } from '@sandbox/features/agenda/records';
import { sendNotification } from '@sandbox/features/alerts/records';
import { documentsOf } from '@sandbox/features/documents/records';
import { htmlPagesOf } from '@sandbox/features/html/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { expect, test, waitForSubscribers } from '../support/journey';

const AGENDA = '/demo/modules/2/agenda';
const TOMORROW = Date.parse('2026-06-11T00:00:00+01:00');

test('a link to the open page reloads that page’s data', async ({ page, visit, demo }) => {
  const setHome = (text: string) => htmlPagesOf(demo).set(MODULE_IDS.home, `<p>${text}</p>`);
  await visit('/demo', { as: CAST.maya });
  const link = page.getByText('See what’s on today');
  await link.waitFor();
  await page.clock.runFor(1000);
  await page.getByRole('link', { name: 'Welcome' }).click();
  await link.click();
  await page.getByRole('heading', { name: '10 June 2026' }).waitFor();
  await page.clock.runFor(1000);
  await page.getByRole('button', { name: 'Navigation Back' }).click();
  await link.waitFor();

  setHome('Doors open at nine');
  await page.getByRole('link', { name: 'Welcome' }).click();
  await expect(page.getByText('Doors open at nine')).toBeVisible();
  setHome('Doors are open');
  await page.getByRole('button', { name: 'App Banner' }).click();
  await expect(page.getByText('Doors are open')).toBeVisible();

  await page.getByRole('link', { name: 'Documents' }).click();
  await page.getByText('Delegate guide').waitFor();
  const guide = documentsOf(demo).find(({ name }) => name === 'Delegate guide');
  Object.assign(guide ?? {}, { name: 'Delegate handbook' });
  await page.getByRole('link', { name: 'Documents' }).click();
  await expect(page.getByText('Delegate handbook')).toBeVisible();

  await page.getByRole('link', { name: 'Agenda', exact: true }).click();
  await page.getByRole('button', { name: 'Go to next date' }).click();
  const session = page.getByRole('main').getByRole('listitem').first();
  await expect(page.getByRole('heading', { name: '11 June 2026' })).toBeVisible();
  await session.waitFor();
  for (const each of sessionsOf(demo)) each.title = 'Moved';
  await page.getByRole('link', { name: 'Agenda', exact: true }).click();
  await expect(session).toContainText('Moved');
  await expect(page.getByRole('heading', { name: '10 June 2026' })).toBeVisible();
});

test('in the open agenda, the menu entry opens today, even offline, and a notification opens its own day', async ({
  page,
  visit,
  demo,
  sandbox,
  expectedErrors,
}) => {
  const day = (name: string) => page.getByRole('heading', { name });
  const menuEntry = page.getByRole('link', { name: 'Agenda', exact: true });
  await visit(`${AGENDA}/list`, { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
  await page.getByRole('button', { name: 'Go to next date' }).click();
  await expect(day('11 June 2026')).toBeVisible();
  expectedErrors.push(/Failed to load resource/);
  const endFault = sandbox.traffic.fail('/agenda/', { status: 0 });
  await menuEntry.click();
  await expect(day('10 June 2026')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Streets for people' })).toBeVisible();
  endFault();

  sendNotification(demo, CAST.maya, {
    title: 'Early start',
    text: 'Be there.',
    deeplink: `${AGENDA}?activeDate=${TOMORROW}`,
  });
  await page.getByText('Early start').click();
  await expect(day('11 June 2026')).toBeVisible();

  await page.getByRole('searchbox').fill('streets');
  await expect(page.getByRole('button', { name: 'Go to next date' })).toBeHidden();
  await menuEntry.click();
  await expect(page.getByRole('searchbox')).toHaveValue('');
  await expect(day('10 June 2026')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Go to next date' })).toBeVisible();
});

test('in the open agenda, the menu entry scrolls to the current session, both in the list and the calendar', async ({
  page,
  visit,
}) => {
  const menuEntry = page.getByRole('link', { name: 'Agenda', exact: true });
  const session = (name: string) => page.locator('pv-agenda-card, pv-calendar-card').filter({ hasText: name });
  await visit(`${AGENDA}/list`, { as: CAST.maya });
  await session('Summit dinner').scrollIntoViewIfNeeded();
  await expect(session('Streets for people')).not.toBeInViewport();
  await menuEntry.click();
  await expect(session('Streets for people')).toBeInViewport();

  await page.getByRole('button', { name: 'View Calendar' }).click();
  await expect(page).toHaveURL(/activeView=calendar/);
  await session('Summit dinner').getByRole('button', { name: 'Summit dinner' }).click();
  await expect(page).toHaveURL(/\/session\//);
  await page.goBack();
  await expect(session('Summit dinner')).toBeInViewport();
  await expect(session('Streets for people')).not.toBeInViewport();
  await menuEntry.click();
  await expect(session('Streets for people')).toBeInViewport();
});

test('a tap on the open page’s entry in either menu, even twice, doesn’t change where the Back button leads', async ({
  page,
  visit,
}) => {
  const back = page.getByRole('button', { name: 'Navigation Back' });
  const toAgenda = page.getByText('See what’s on today');
  const session = page.getByRole('button', { name: 'Streets for people' });
  // Waits until the app has added the page to its history, 300 ms after the last navigation.
  const waitUntilRecorded = () => page.clock.runFor(1000);
  await visit('/demo', { as: CAST.maya });
  await toAgenda.waitFor();
  await waitUntilRecorded();
  await toAgenda.click();
  await session.waitFor();
  await waitUntilRecorded();
  await page.getByRole('link', { name: 'Agenda', exact: true }).dblclick();
  await waitUntilRecorded();
  await back.click();
  await toAgenda.waitFor();

  await waitUntilRecorded();
  await toAgenda.click();
  await session.waitFor();
  await waitUntilRecorded();
  await session.click();
  await expect(page).toHaveURL(/\/session\//);
  await waitUntilRecorded();
  for (let tap = 1; tap <= 2; tap++) {
    await page.getByRole('button', { name: 'Profile', exact: true }).click();
    await page.getByRole('button', { name: 'Account Settings' }).click();
    await expect(page.getByRole('navigation', { name: 'Profile navigation' })).toBeHidden();
    await expect(page).toHaveURL(/\/user\/account/);
    await waitUntilRecorded();
  }
  await back.click();
  await expect(session).toBeVisible();
});

test('a tap on a notification about the open session updates its time, and keeps the call and the draft', async ({
  page,
  visit,
  demo,
}) => {
  const session = findByIdOr404(sessionsOf(demo), 203);
  Object.assign(session, { livestream: null, video_call: 9 });
  await visit(`${AGENDA}/session/203`, { as: CAST.maya });
  const call = page.getByTitle('Video call');
  await expect(call).toHaveAttribute('src', /embedded/);
  const iframe = await call.elementHandle();
  const field = page.getByLabel('Say something...');
  await field.fill('Half a thought');
  await waitForSubscribers(demo, { person: CAST.maya });

  Object.assign(session, { end: demo.at(0, '18:45') });
  sendNotification(demo, CAST.maya, {
    title: 'Your session has moved',
    text: 'See the session',
    deeplink: '/demo/session/203',
  });
  await page.getByRole('button', { name: /Your session has moved/ }).click();
  await expect(page.getByText(/18:45/)).toBeVisible();
  await expect(field).toHaveValue('Half a thought');
  expect(await iframe.evaluate(({ isConnected }) => isConnected)).toBe(true);
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
});
