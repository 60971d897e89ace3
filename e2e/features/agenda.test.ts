import type { Locator, Page } from '@playwright/test';
import { agendaSettingsOf, newSession, sessionsOf } from '@sandbox/features/agenda/records';
import { sendAlert } from '@sandbox/features/alerts/records';
import { valueOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { personById } from '@sandbox/platform/people';
import { openCdpSession } from '../support/chromium-tools';
import { hideTabBriefly, fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { tryAgain } from '../support/try-again';

const AGENDA = '/demo/modules/2/agenda';
const SESSIONS = 'GET /api/apps/demo/modules/2/agenda/sessions/';
const ADD = 'Add to your event schedule';
const REMOVE = 'Remove from your event schedule';

const card = (page: Page, title: string) => page.locator('pv-agenda-card, pv-calendar-card').filter({ hasText: title });
const moveTo = (demo: SandboxEvent, location_name: string) => {
  for (const session of sessionsOf(demo))
    session.location = session.location?.map((place) => ({ ...place, location_name })) ?? null;
  sendAlert(demo, { title: 'Room change', description_short: 'The hall is closed.' });
};
const day = (page: Page, name: string) => page.getByRole('heading', { name });

test('an attendee browses the days, and the Back button leaves the agenda in one step', async ({ page, visit }) => {
  await visit('/demo');
  await page.getByText('See what’s on today').waitFor();
  await page.clock.runFor(1000);
  await page.getByText('See what’s on today').click();
  await expect(card(page, 'Streets for people')).toContainText('On Now');
  await expect(card(page, 'Streets for people')).toBeInViewport();

  await card(page, 'fifteen-minute').getByLabel('Speakers and documents').click();
  await expect(card(page, 'fifteen-minute')).toContainText('Harbour district master plan');
  await expectAccessible(page);

  await page.keyboard.press('ArrowRight');
  await expect(day(page, '11 June 2026')).toBeVisible();
  await expect(button(page, 'Go to next date')).toBeDisabled();
  await expect(page.getByText(/11 June 2026 has 8 sessions/)).toBeAttached();
  await page.clock.runFor(1000);
  await button(page, 'Go to previous date').click();
  await expect(day(page, '10 June 2026')).toBeVisible();
  await page.clock.runFor(1000);

  await button(page, 'Navigation Back').click();
  await expect(page).toHaveURL(/modules\/1\/html/);
});

test('an attendee builds a schedule, sees its clashes and downloads it', async ({ page, visit, sandbox }) => {
  await visit(AGENDA, { as: CAST.tom });
  const workshop = card(page, 'fifteen-minute');
  await workshop.getByLabel(ADD).click();
  await expect(page.getByText('Session added to your event schedule')).toBeVisible();
  await expect(workshop).toContainText('9 spaces left');

  await button(page, 'View Calendar').click();
  await expect(card(page, 'Lunch')).toHaveCount(2);
  await expect(card(page, 'Designing for the next flood').getByLabel(ADD)).toHaveCount(0);
  await card(page, 'Streets for people').getByLabel(ADD).click();
  await expect(card(page, 'Streets for people').getByLabel(REMOVE)).toBeVisible();
  await expectAccessible(page);

  await button(page, 'My Schedule').click();
  await expect(page.locator('pv-calendar-card')).toHaveText([/Streets.*Harbour Hall/, /fifteen-minute.*The Boatshed/]);
  await expect(page.getByText('Clash')).toHaveCount(1);

  await button(page, 'View List').click();
  // The session has a limited number of places, so removing it from the schedule needs a confirmation.
  for (const buttonName of ['Cancel', 'Remove']) {
    await workshop.getByLabel(REMOVE).click();
    await button(page, buttonName).click();
    await expect(page.getByRole('alertdialog')).toHaveCount(0);
  }
  await expect(workshop).toHaveCount(0);

  await button(page, 'Download My Schedule').click();
  const downloads = () => sandbox.traffic.requests('/download-personal-agenda/?token=');
  await expect.poll(downloads, 'downloads of the schedule').toMatchObject([{ status: 200 }]);

  await button(page, 'Go to next date').click();
  await expect(page.getByText('No Saved Sessions')).toBeVisible();
});

test('changes to the schedule on another device appear when the app or a page becomes visible again', async ({
  page,
  visit,
  demo,
}) => {
  const person = personById(demo, CAST.maya.id);
  person.personal_agenda = [203, 204];
  await visit(`${AGENDA}/list`, { as: CAST.maya });
  const ticketButton = (title: string, name: string) => button(card(page, title), name);
  await expect(ticketButton('fifteen-minute', REMOVE)).toBeVisible();
  await expect(ticketButton('Streets for people', REMOVE)).toBeVisible();

  person.personal_agenda = [203];
  await hideTabBriefly(page);
  await page.clock.runFor(2500);
  await expect(ticketButton('fifteen-minute', ADD)).toBeVisible();

  person.personal_agenda = [];
  await card(page, 'Streets for people').getByText('Streets for people').click();
  await expect(button(page, 'Add to Schedule')).toBeVisible();
  person.personal_agenda = [204];
  // Waits, because pages that open within ten seconds of each other share one request.
  await page.clock.fastForward(10_000);
  await page.goBack();
  await expect(ticketButton('fifteen-minute', REMOVE)).toBeVisible();
});

for (const path of [`${AGENDA}/session/203`, '/demo/user/personal-agenda'])
  test(`${path} shows the new room after an alert`, async ({ page, visit, demo }) => {
    await visit(path, { as: CAST.maya });
    await expect(page.getByText('Harbour Hall').first()).toBeVisible();
    await waitForSubscribers(demo, { person: CAST.maya });
    moveTo(demo, 'Canal Cellar');
    await fastForwardUntil(page, (expectNow) => expectNow(page.getByText('Canal Cellar').first()).toBeVisible());
  });

test('the "On Now" banner moves to the next session as time passes', async ({ page, visit }) => {
  await visit(AGENDA);
  await expect(card(page, 'On Now')).toHaveText([/Streets for people/, /fifteen-minute/]);
  await page.clock.fastForward('57:00');
  await expect(card(page, 'On Now')).toHaveText([/fifteen-minute/, /Heat networks/]);
});

test('a visitor is asked to log in before adding a session, and may go back instead', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(AGENDA);
  await card(page, 'Streets for people').getByLabel(ADD).click();
  await expect(page.getByText('You must be logged in to add a session to your schedule')).toBeVisible();
  await button(page, 'Cancel').click();
  await expect(button(page, 'My Schedule')).toHaveCount(0);
  expect(sandbox.traffic.requests('/subscribe/')).toEqual([]);

  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await page.clock.runFor(1000);
  await card(page, 'Streets for people').getByLabel(ADD).click();
  await button(page, 'Login').click();
  await expect(page.getByRole('textbox', { name: 'Email Address' })).toBeFocused();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('combobox', { name: 'Select Language' })).toBeFocused();
  await expect(page.getByText('Required')).toBeHidden();
  await page.clock.runFor(1000);
  await button(page, 'Navigation Back').click();
  await expect(card(page, 'Streets for people')).toBeVisible();
});

test('the filter, the day and the view survive a reload', async ({ page, visit }) => {
  await visit(`${AGENDA}?tracksOpen=true`);
  await button(page, 'Expand filter Mobility').click();
  await page.getByRole('checkbox', { name: 'Transit' }).check();
  await expect(page.getByRole('checkbox', { name: 'Mobility' })).toBeChecked({ indeterminate: true });
  await page.keyboard.press('ArrowLeft');
  await expectAccessible(page);
  await button(page, 'Save filter').click();
  await expect(page.locator('pv-agenda-card')).toHaveText([/Night trains/]);

  await button(page, 'Go to next date').click();
  await expect(page.getByText('Nothing on this day matches your criteria.')).toBeVisible();
  await button(page, 'Go to previous date').click();
  await button(page, 'Go to previous date').click();
  await button(page, 'View Calendar').click();
  await expect(page).toHaveURL(/filters=4&tracksOpen=false&activeTab=1&activeView=calendar/);
  await page.reload();
  await expect(page.locator('pv-calendar-card')).toHaveText([/What a bus lane is really worth/]);

  await button(page, 'Clear').click();
  await expect(card(page, 'Homes above the high street')).toBeVisible();
});

test('a link on the home page opens the agenda’s filter, which closes with the page', async ({ page, visit }) => {
  await visit('/demo');
  await page.getByText('Pick your themes').click();
  await expect(page.getByRole('dialog', { name: 'Filter' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog', { name: 'Filter' })).toHaveCount(0);
});

test('the calendar opens at the current time, even if the layout loads last, and alerts don’t scroll it', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  sandbox.fileTraffic.delay('/frame-', 1500);
  await visit(`${AGENDA}?activeView=calendar`, { as: CAST.maya });
  const currentCard = card(page, 'Streets for people');
  await expect(currentCard).toBeInViewport();
  await waitForSubscribers(demo, { person: CAST.maya });
  const dinner = button(card(page, 'Summit dinner'), /^Summit dinner/);
  await dinner.focus();
  await expect(currentCard).not.toBeInViewport();

  const moved = valueOr404(sessionsOf(demo).find(({ title }) => title === 'Streets for people'));
  moved.location = moved.location?.map((place) => ({ ...place, location_name: 'Canal Cellar' })) ?? null;
  sendAlert(demo, { title: 'Room change', description_short: 'The hall is closed.' });
  await fastForwardUntil(page, (expectNow) => expectNow(page.getByText('Canal Cellar')).toBeVisible());
  await expect(currentCard).not.toBeInViewport();
  await expect(dinner).toBeFocused();
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('a search shows results from all days, and the arrow keys don’t change the day', async ({ page, visit }) => {
    await visit(AGENDA);
    await button(page, 'Search').click();
    const field = page.getByRole('searchbox');
    await expect(field).toBeFocused();
    await field.fill('keynote');
    await expect(page.getByRole('heading', { name: /has \d sessions?/ })).toHaveCount(3);
    await expect(page.getByRole('heading', { name: /10 June 2026 has/ })).toBeInViewport();
    await field.press('ArrowLeft');
    await expectAccessible(page);

    await field.fill('zeppelin');
    await expect(page.getByText('Nothing matches your criteria.')).toBeVisible();
    await field.clear();
    await expect(day(page, '10 June 2026')).toBeVisible();
    await expect(field).toBeFocused();

    // When the user returns with the browser's Back button, the search field must not take the focus, because that
    // would open the on-screen keyboard.
    await field.fill('mayors');
    await card(page, 'Mayors in conversation').getByRole('button', { name: 'Mayors in conversation' }).click();
    await expect(page).toHaveURL(/session/);
    await page.goBack();
    await expect(card(page, 'Mayors in conversation')).toBeVisible();
    await expect(field).toHaveValue('mayors');
    await expect(field).toBeVisible();
    await expect(field).not.toBeFocused();
  });

  test('a swipe from the edge scrolls the calendar, and opens no menu', async ({ page, visit }) => {
    await visit(`${AGENDA}?activeView=calendar`);
    await expect(card(page, 'Streets for people')).toBeInViewport();
    await page.locator('#right-menu.hydrated').waitFor({ state: 'attached' });

    const finger = await openCdpSession(page);
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...xs: number[]) =>
      finger.send('Input.dispatchTouchEvent', { type, touchPoints: xs.map((x) => ({ x, y: 500 })) });
    await touch('touchStart', 380);
    for (const x of [350, 300, 250, 200, 150]) await touch('touchMove', x);
    await touch('touchEnd');
    const scrolled = () => page.locator('pv-calendar').evaluate(({ scrollLeft }) => scrollLeft);
    await expect.poll(scrolled, 'how far the calendar has moved').toBeGreaterThan(100);
    await expect(page.locator('ion-menu.show-menu')).toHaveCount(0);
  });

  test('a search in the calendar filters the visible day, and the user can still change the day', async ({
    page,
    visit,
  }) => {
    await visit(`${AGENDA}?activeView=calendar`);
    await button(page, 'Search').click();
    await page.getByRole('searchbox').fill('freight');
    await expect(page.getByText('Nothing on this day matches your criteria.')).toBeVisible();
    await button(page, 'Go to next date').click();
    await expect(page.locator('pv-calendar-card')).toHaveText([/Freight without fumes/]);
  });
});

test('a failed agenda reloads with a tap on its menu entry, and a failed day with "Try again"', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const failure = page.getByRole('main').getByRole('heading', { name: /wrong|error/i });
  const endFault = sandbox.traffic.fail('GET /api/apps/demo/modules/2/agenda/');
  await visit(AGENDA);
  await expect(failure).toBeVisible();
  endFault();
  await page.getByRole('link', { name: 'Agenda' }).click();
  await expect(card(page, 'Streets for people')).toBeVisible();

  const endDayFault = sandbox.traffic.fail(SESSIONS);
  await page.reload();
  await expect(day(page, '10 June 2026')).toBeVisible();
  await expect(failure).toBeVisible();
  endDayFault();
  await tryAgain(page);
  await expect(card(page, 'Streets for people')).toBeVisible();

  sessionsOf(demo).length = 0;
  await page.reload();
  await expect(page.getByText('No Results')).toBeVisible();
});

test.describe('during a break, on a phone', () => {
  test.use({ ...PHONE, now: '2026-06-10T09:50:00+01:00' });

  test('the agenda opens at the next session, and an alert doesn’t scroll the list', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const exhibition = { title: 'Exhibition', start: demo.at(0, '08:30'), end: demo.at(0, '18:00') };
    sessionsOf(demo).push(newSession(demo, 900, exhibition));
    await visit(AGENDA, { as: CAST.maya });
    await expect(card(page, 'Streets for people')).toBeInViewport({ ratio: 1 });
    await expect(card(page, 'Exhibition')).not.toBeInViewport();
    await waitForSubscribers(demo, { person: CAST.maya });

    const last = card(page, 'Summit dinner');
    const title = last.getByRole('button', { name: 'Summit dinner' });
    await title.focus();
    const requestCount = sandbox.traffic.requests('/modules/2/agenda/').length;
    sessionsOf(demo).push(newSession(demo, 901, { ...exhibition, title: 'Extra tour', start: demo.at(0, '09:48') }));
    moveTo(demo, 'Canal Cellar');
    await fastForwardUntil(page, (expectNow) => expectNow(last).toContainText('Canal Cellar'));
    await expect(card(page, 'Extra tour')).toBeAttached();
    await expect(last).toBeInViewport();
    expect(sandbox.traffic.requests('/modules/2/agenda/')).toHaveLength(requestCount + 1);
    await expect(title).toBeFocused();
  });
});

test('a link to a session opens the session in its current agenda, or the not-found page', async ({
  page,
  visit,
  sandbox,
}) => {
  // The second link contains the id of an agenda that doesn't exist.
  for (const link of ['session/203', 'modules/99/agenda/session/203']) {
    await visit(`/demo/${link}`);
    await expect(page).toHaveURL(`${AGENDA}/session/203`);
  }
  for (const id of ['999', 'keynote']) {
    await visit(`/demo/session/${id}`);
    await expect(page).toHaveURL('/demo/404');
  }
  expect(sandbox.traffic.requests(/sessions\/(keynote|NaN)/)).toEqual([]);

  const endFault = sandbox.traffic.fail('/sessions/203/');
  await visit('/demo/session/203');
  await expect(page.getByText('Please check your connection and try again')).toBeVisible();
  endFault();
  await page.clock.fastForward(30_000);
  await expect(page).toHaveURL(`${AGENDA}/session/203`);
});

test.describe('on the day when the clocks go back', () => {
  test.use({ now: '2026-11-01T23:40:00-05:00', timezoneId: 'America/New_York' });

  test('the calendar has 25 hours, and sessions in the last hour are in the right place', async ({
    page,
    visit,
    demo,
  }) => {
    agendaSettingsOf(demo).default_view = 'calendar';
    sessionsOf(demo).push(
      newSession(demo, 900, { title: 'Midnight walk', start: demo.at(0, '23:00'), end: demo.at(1, '01:00') }),
    );
    await visit(AGENDA);
    await expect(page.getByText('01:00', { exact: true })).toHaveCount(2);
    await expect(card(page, 'Midnight walk')).toBeVisible();

    // Measure repeatedly, because the calendar may still be scrolling to the current time.
    const fromLabelToCard = async () => {
      const label = await page.getByText('23:00', { exact: true }).boundingBox();
      const walk = await card(page, 'Midnight walk').boundingBox();
      return (walk?.y ?? NaN) - (label?.y ?? NaN) - (label?.height ?? NaN) / 2;
    };
    await expect.poll(fromLabelToCard, 'how far the session is from its hour').toBeCloseTo(0, -1);
  });
});

test('a card with space for one of three tracks shows the first track in full', async ({ page, visit, demo }) => {
  await page.setViewportSize(PHONE.viewport);
  const session = sessionsOf(demo).find(({ title }) => title === 'Building tall in timber');
  const [track] = session?.tracks ?? [];
  if (session && track)
    session.tracks = ['Nachhaltigkeit', 'Klima', 'Bauen'].map((name, index) => ({ ...track, id: index + 1, name }));
  await visit(`${AGENDA}?activeView=calendar`, { as: CAST.maya });
  const first = card(page, 'Building tall in timber').getByText('Nachhaltigkeit');
  await expect(first).toBeInViewport({ ratio: 1 });
  expect(await first.evaluate((chip) => chip.scrollWidth - chip.clientWidth)).toBeLessThanOrEqual(1);
});

test('all parallel sessions show their title and tracks, however many there are', async ({ page, visit, demo }) => {
  const [room] = sessionsOf(demo).flatMap(({ location }) => location);
  const tracks = sessionsOf(demo)
    .flatMap((session) => session.tracks)
    .slice(0, 1)
    .map((track) => ({ ...track, name: 'Community engagement' }));
  const addParallel = (count: number, title: string, end: string, location = room ? [room] : []) => {
    for (let index = 1; index <= count; index++) {
      const times = { start: demo.at(0, '11:00'), end: demo.at(0, end) };
      sessionsOf(demo).push(
        newSession(demo, demo.nextId(), { title: `${title} ${index}`, ...times, location, tracks }),
      );
    }
  };
  addParallel(8, 'Workshop', '11:15');
  addParallel(25, 'Roundtable', '13:00', []);
  await visit(`${AGENDA}?activeView=calendar`, { as: CAST.maya });

  const scrollTo = async (title: string) => {
    await expect(async () => {
      await page.locator('pv-calendar').evaluate((calendar) => calendar.scrollBy({ left: 700 }));
      await expect(card(page, title)).toBeInViewport({ ratio: 1, timeout: 500 });
    }).toPass();
    await expectWhole(card(page, title).getByText(title));
  };
  const expectWhole = async (text: Locator) => {
    const cut = await text.evaluate((box) => [box.scrollWidth - box.clientWidth, box.scrollHeight - box.clientHeight]);
    expect(Math.max(...cut)).toBeLessThanOrEqual(1);
  };
  await scrollTo('Workshop 8');
  // The card for lunch is as wide as the eight workshops above it, but its text must be visible at this scroll
  // position.
  await expect(card(page, 'Lunch').first().getByText('Lunch')).toBeInViewport({ ratio: 1 });
  await scrollTo('Roundtable 25');
  await expectWhole(card(page, 'Roundtable 25').getByText('Community engagement'));
  await expect(page.getByText('No Location')).toBeInViewport();
});

test.describe('with 400 sessions a day', () => {
  test('the list draws few cards at a time, scrolls to the last one, and keeps expanded cards expanded', async ({
    page,
    visit,
  }) => {
    await visit('/large/modules/2/agenda');
    const cards = page.locator('pv-agenda-card');
    await expect(cards.filter({ hasText: 'On Now' }).first()).toBeInViewport();
    await button(page, 'Go to next date').click();

    const first = page.locator('.pv-schedule-list-item-1201').getByLabel('Speakers and documents');
    await first.click();
    await expect(async () => {
      await page.mouse.wheel(0, 100_000);
      await expect(page.locator('[aria-posinset="400"]')).toBeInViewport({ timeout: 500 });
    }).toPass();
    expect(await cards.count()).toBeLessThan(40);

    await first.focus();
    await expect(first).toHaveAttribute('aria-expanded', 'true');
    for (let presses = 0; presses < 60; presses++) await page.keyboard.press('Tab', { delay: 30 });
    await expect(page.locator('[aria-posinset="21"]:focus-within')).toBeVisible();
  });

  test('the list scrolls to the current session after each change of the filter or the day', async ({
    page,
    visit,
  }) => {
    await visit('/large/modules/2/agenda?filters=1');
    const onNow = page.locator('pv-agenda-card').filter({ hasText: 'On Now' });
    await expect(onNow.first()).toBeInViewport();
    await button(page, 'Clear').click();
    await expect(page.locator('[aria-setsize="400"]').first()).toBeAttached();
    await expect(onNow.first()).toBeInViewport();

    await button(page, 'Go to next date').click();
    await expect(page.locator('[aria-posinset="1"]')).toBeInViewport();
    await button(page, 'Go to previous date').click();
    await expect(onNow.first()).toBeInViewport();
    await button(page, 'Go to previous date').click();
    await expect(page.locator('[aria-posinset="8"]')).toBeAttached();
  });

  test('the tab key focuses the calendar’s cards in order, column by column', async ({ page, visit }) => {
    await visit('/large/modules/2/agenda?activeView=calendar');
    await button(page, 'Go to previous date').click();
    const cards = page.locator('pv-calendar-card').getByRole('button');
    await expect(cards.first()).toHaveAccessibleDescription('08:00 Room 101');
    await cards.first().focus();
    for (let presses = 0; presses < 21; presses++) await page.keyboard.press('Tab', { delay: 30 });
    await expect(page.locator(':focus')).toHaveAccessibleDescription('08:40 Room 102');
    expect(await cards.count()).toBeLessThan(100);
  });
});
