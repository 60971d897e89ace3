import type { Locator, Page } from '@playwright/test';
import { sendAlert } from '@sandbox/features/alerts/records';
import { updateLivePollGroup, pollById } from '@sandbox/features/polls/records';
import { QANDA_IDS, questionsOf } from '@sandbox/features/qanda/records';
import { valueOr404 } from '@sandbox/http/requests';
import { CAST, PASSWORD } from '@sandbox/platform/cast';
import { fastForwardUntil } from '../support/clock';
import { FEED_PATH } from '../support/feed-steps';
import { expect, PHONE, test, waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { MEETINGS_PATH as MEETINGS } from '../support/meeting-steps';
import { waitForHomePage } from '../support/navigation';

/** Presses Tab until the control has the focus. */
async function tabTo(page: Page, control: Locator): Promise<void> {
  await control.waitFor();
  const hasFocus = () => control.evaluate((element) => element.matches(':focus-within'));
  for (let presses = 0; presses < 120 && !(await hasFocus()); presses++) await page.keyboard.press('Tab');
  expect(await hasFocus(), `Tab reaches ${String(control)}`).toBe(true);
}

async function use(page: Page, control: Locator, key = 'Enter'): Promise<void> {
  await expect(control).toBeEnabled();
  await tabTo(page, control);
  await page.keyboard.press(key);
}

async function write(page: Page, control: Locator, text: string): Promise<void> {
  await tabTo(page, control);
  await page.keyboard.type(text);
}

/** The live region, whose text is the latest announcement to screen readers. */
const announcement = (page: Page) => page.locator('.cdk-live-announcer-element');

const menuEntry = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Main Navigation' }).getByRole('link', { name });

test('with the keyboard alone, a user can log in from the toolbar and add a session', async ({ page, visit }) => {
  await visit('/demo');
  await waitForHomePage(page);
  await use(page, button(page, 'Log In'));
  // Wait until the menu has opened and taken the focus. Otherwise, it could take the focus while the test presses Tab.
  await expect(page.getByRole('navigation', { name: 'Profile navigation' })).toBeFocused();
  await use(page, page.locator('.pv-sidebar-right-login'));
  await write(page, field(page, 'Email Address'), `${CAST.tom.email}\n`);
  await write(page, field(page, 'Password'), `${PASSWORD}\n`);
  await waitForHomePage(page);

  await use(page, menuEntry(page, 'Agenda'));
  const workshop = page.locator('pv-agenda-card').filter({ hasText: 'fifteen-minute' });
  await use(page, workshop.getByLabel('Add to your event schedule'), 'Space');
  await expect(workshop.getByLabel('Remove from your event schedule')).toBeFocused();
});

test('the agenda focuses the current session, labels buttons with their session, and restores the focus on return', async ({
  page,
  visit,
}) => {
  await visit('/demo/modules/2/agenda/list', { as: CAST.tom });
  const present = page.locator('pv-agenda-card').filter({ hasText: 'Streets for people' });
  await expect(present).toBeFocused();
  await expect(present).toHaveAccessibleDescription('Streets for people');
  await page.keyboard.press('Tab');
  const add = present.getByRole('button', { name: 'Add to your event schedule' });
  await expect(add).toBeFocused();
  await expect(add).toHaveAccessibleDescription('Streets for people');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: /^Success Session added .* Streets for people$/ })).toBeVisible();

  const trains = page.getByRole('button', { name: 'Night trains and night buses' });
  await use(page, trains);
  await expect(page).toHaveURL(/\/session\/\d+$/);
  const pageName = page.locator('pv-notifications + [aria-live]');
  await expect(pageName).toHaveText('Night trains and night buses');
  await page.goBack();
  await expect(trains).toBeFocused();
  await expect(pageName).toHaveText('Agenda');

  // If the user opened the session with a click, the browser's Back button focuses the session's card, not its title.
  // The space bar then scrolls the page instead of opening the session again.
  await present.getByText('Streets for people').click();
  await expect(page).toHaveURL(/\/session\/\d+$/);
  await page.goBack();
  await expect(present).toBeFocused();
});

test('a change of the agenda’s day focuses that day’s list, and the menu entry focuses the current session', async ({
  page,
  visit,
}) => {
  await visit('/demo/modules/2/agenda/list', { as: CAST.tom });
  const listOf = (day: string) => page.getByRole('group', { name: day });
  const next = button(page, 'Go to next date');
  await next.press('Enter');
  await expect(listOf('Thursday, 11 June 2026')).toBeFocused();
  await button(page, 'Go to previous date').press('Enter');
  await expect(listOf('Wednesday, 10 June 2026')).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(next).toBeFocused();

  await page.setViewportSize(PHONE.viewport);
  await next.press('Enter');
  await expect(listOf('Thursday, 11 June 2026')).toBeFocused();
  await button(page, 'Navigation Menu').press('Enter');
  await menuEntry(page, 'Agenda').press('Enter');
  await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
  await expect(page.locator('pv-agenda-card').filter({ hasText: 'Streets for people' })).toBeFocused();
});

test('a page that opens from a dialog, or from "More" in the tab bar, takes the focus', async ({ page, visit }) => {
  const main = page.getByRole('main');
  const dialog = page.getByRole('dialog');
  await visit(FEED_PATH, { as: CAST.maya });
  await expect(main).toBeFocused();
  await page.locator('.post__author').first().press('Enter');
  // Wait until the dialog has taken the focus, because it can't be closed before that.
  await expect(dialog).toBeFocused();
  await button(dialog, 'Go to profile').press('Enter');
  await expect(page).toHaveURL(/\/people\/\d+$/);
  await expect(dialog).toHaveCount(0);
  await expect(main).toBeFocused();

  await page.setViewportSize(PHONE.viewport);
  await visit('/tabs/install');
  await expect(main).toBeFocused();
  await button(page, 'More').press('Enter');
  await expect(dialog).toBeFocused();
  await page.locator('pv-tabbar-more').getByRole('link').first().press('Enter');
  await expect(dialog).toHaveCount(0);
  await expect(main).toBeFocused();
});

test('after a notification has closed, the focus is where it was before the notification', async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo/modules/4/people', { as: CAST.maya });
  await waitForSubscribers(demo, { person: CAST.maya });
  const row = page.getByRole('main').getByRole('listitem').nth(5).getByRole('button');
  await row.focus();
  const close = button(page, 'Dismiss notification');
  sendAlert(demo, { title: 'Room change', description_short: 'The hall is closed.' });
  await close.focus();
  await page.keyboard.press('Enter');
  await expect(row).toBeFocused();

  // When a notification closes automatically, the focus returns to the list's row, not to the button inside it.
  // Otherwise, a key that was meant for the notification could press the button.
  await expect(close).toHaveCount(0);
  sendAlert(demo, { title: 'Coffee', description_short: 'It is served.', alert_type: 'fading' });
  await close.focus();
  await page.clock.fastForward(6000);
  await expect(row.locator('..')).toBeFocused();

  await expect(close).toHaveCount(0);
  await page.getByRole('searchbox').focus();
  sendAlert(demo, { title: 'Room change', description_short: 'The hall is open again.' });
  await close.click();
  await expect(close).toHaveCount(0);
  await expect(page.getByRole('searchbox')).toBeFocused();
});

test('with the keyboard alone, a user can ask a question in a Q&A', async ({ page, visit }) => {
  await visit('/demo', { as: CAST.maya });
  await waitForHomePage(page);
  await use(page, menuEntry(page, 'Q&A'));
  await use(page, page.getByRole('button', { name: 'Streets for people' }));
  const ask = page.getByRole('button', { name: 'Ask A Question' });
  await use(page, ask);
  await write(page, page.getByRole('textbox', { name: 'Type a question' }), 'What did it cost?');
  await use(page, button(page, 'Submit'));
  await expect(page.getByRole('listitem').filter({ hasText: 'What did it cost?' })).toBeVisible();
  await expect(ask).toBeFocused();
});

test('with the keyboard alone, a user can answer a poll', async ({ page, visit }) => {
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await use(page, button(page, 'Wider pavements'), 'Space');
  await expect(button(page, 'Wider pavements')).toHaveAttribute('aria-pressed', 'true');
  await use(page, button(page, 'Submit'));
  await expect(page.getByText('Response submitted!')).toBeVisible();
});

test('with the keyboard alone, a user can send a chat message', async ({ page, visit }) => {
  await visit('/demo', { as: CAST.maya });
  await waitForHomePage(page);
  await use(page, button(page, 'Chat'));
  const popup = page.getByRole('dialog', { name: 'Messages' });
  await use(page, popup.getByRole('button', { name: CAST.tom.name }));
  const message = popup.getByRole('textbox', { name: 'Message' });
  await write(page, message, 'See you at the quay\n');
  await expect(popup.getByRole('log')).toContainText('See you at the quay');
  await expect(message).toBeFocused();
});

test('a live poll’s next question is announced, and takes the focus if the last question had it', async ({
  page,
  visit,
  demo,
}) => {
  const question = (name: string) => page.getByRole('group', { name });
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await waitForSubscribers(demo);
  await use(page, button(page, 'Free buses'), 'Space');
  updateLivePollGroup(demo, 1, { object_id: 54 });
  await expect(question('How safe do you feel cycling')).toBeFocused();
  updateLivePollGroup(demo, 1, { object_id: 51 });
  await expect(announcement(page)).toHaveText('What would change your high street the most?');
  await expect(question('What would change your high street')).toBeFocused();
  updateLivePollGroup(demo, 1, { object_id: 54 });
  await expect(announcement(page)).toHaveText('How safe do you feel cycling where you live?');
  await use(page, button(page, '5 Stars'));
  await tabTo(page, button(page, 'Submit'));
  updateLivePollGroup(demo, 1, { content_type: 'pollintermission', object_id: 52 });
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toContain('Eyes on the stage');

  await tabTo(page, menuEntry(page, 'Agenda'));
  valueOr404(pollById(demo, 53).ratingpoll).min_rating = 0;
  updateLivePollGroup(demo, 1, { content_type: 'poll', object_id: 53 });
  await expect(announcement(page)).toHaveText('How ready is your city for a car-free centre?');
  await expect(menuEntry(page, 'Agenda')).toBeFocused();
  await use(page, page.getByRole('slider'));
  await use(page, button(page, 'Submit'));
  await expect(page.getByText('Response submitted!')).toBeVisible();
  updateLivePollGroup(demo, 1, { content_type: 'pollintermission', object_id: 52 });
  await use(page, button(page, 'Back to homepage'));
  await waitForHomePage(page);
});

test('an answer in a survey moves the focus to the next question', async ({ page, visit }) => {
  await visit('/demo/poll/2', { as: CAST.tom });
  await use(page, button(page, '4 Stars'));
  await use(page, button(page, 'Submit'));
  await expect(page.getByRole('group', { name: 'Which themes should get more room' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(button(page, 'Affordable housing')).toBeFocused();
});

test('a Q&A question keeps the focus as it moves up, and accepting a card request focuses the next one', async ({
  page,
  visit,
  demo,
}) => {
  await visit(`/demo/qanda/${QANDA_IDS.streets}`, { as: CAST.maya });
  await waitForSubscribers(demo);
  const rows = page.getByRole('main').getByRole('listitem');
  const vote = rows.filter({ hasText: 'Who clears the cycle lanes' }).getByRole('button');
  await tabTo(page, vote);
  const question = valueOr404(questionsOf(demo).find(({ text }) => text.startsWith('Who clears')));
  demo.publish('qandaquestion.update', Object.assign(question, { num_votes: 500 }));
  await fastForwardUntil(page, (expectNow) => expectNow(rows.first()).toContainText('Who clears the cycle lanes'));
  await expect(vote).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(rows.first()).toBeFocused();

  await visit('/demo/user/business-cards', { as: CAST.maya });
  await use(page, button(page, 'Accept').first());
  await expect(announcement(page)).toHaveText('Mateo Álvarez has been added to your business cards.');
  await expect(rows.filter({ hasText: 'Mei Chen would like' })).toBeFocused();
});

test('the meeting form announces the person who was added, and offers only free times', async ({ page, visit }) => {
  await visit(MEETINGS, { as: CAST.maya });
  await use(page, button(page, 'Choose a person to meet'));
  const search = page.getByRole('searchbox', { name: 'Choose or find a person' });
  await expect(search).toBeFocused();
  await page.keyboard.type('Lindqvist');
  const offers = page.getByRole('group', { name: 'Choose a person to meet' });
  await expect(offers.getByRole('button')).toHaveCount(1);
  await use(page, offers.getByRole('button'));
  await expect(announcement(page)).toHaveText('Tom Lindqvist added');
  await expect(search).toBeFocused();
  await expect(offers).not.toContainText('No matches');

  await page.getByLabel('Date', { exact: true }).fill('2026-06-10');
  await use(page, button(page, /^Time/));
  await use(page, button(page, /^16:40/));
  await expect(button(page, '13:50 - 14:00 Available')).toBeDisabled();
  await expect(button(page, '14:00 - 14:10 Not available')).toBeDisabled();
});
