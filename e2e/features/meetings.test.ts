import type { Page } from '@playwright/test';
import { sendMeetingNotification } from '@sandbox/features/meetings/notifications';
import { meetingsOf, newMeeting, unavailableTimesOf } from '@sandbox/features/meetings/records';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button, prepareTap } from '../support/locators';
import { meetingCards, chooseMeetingAction, MEETINGS_PATH } from '../support/meeting-steps';
import { openViaEmptyPage } from '../support/navigation';

const FAILED = 'Whoops! Something went wrong whilst carrying out your request';
const AGENDA = '/demo/user/personal-agenda';

const tab = (page: Page, name: string) => button(page.locator('pv-meeting-list'), new RegExp(`^${name}`));

function addRequestToTom(demo: SandboxEvent, subject: string, from: string, to: string) {
  const meeting = newMeeting({
    id: demo.nextId(),
    owner: CAST.maya.id,
    subject,
    start: demo.at(0, from),
    end: demo.at(0, to),
  });
  meeting.responses.set(CAST.tom.id, 'RECEIVED');
  meetingsOf(demo).push(meeting);
}

test("accepting or declining a request updates the organiser's lists and the personal agenda", async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  addRequestToTom(demo, 'Kerbside survey', '15:00', '15:20');
  addRequestToTom(demo, 'Depot visit', '15:30', '15:50');
  await visit(`${MEETINGS_PATH}?initialTab=requests`, { as: CAST.maya });
  await button(page, 'Sent').click();
  await expect(meetingCards(page, 'PENDING')).toHaveCount(3);
  await waitForSubscribers(demo, { person: CAST.maya });

  const tom = await visitInSecondBrowser(`${MEETINGS_PATH}?initialTab=requests`, { as: CAST.tom });
  await expect(tab(tom, 'Requests')).toContainText('2');
  await expectAccessible(tom);
  const release = sandbox.traffic.hold('/accept/');
  await button(meetingCards(tom, 'Kerbside survey'), 'Accept').dblclick();
  release();
  await expect(page.getByText('Tom Lindqvist accepted your meeting invitation')).toBeVisible();
  await expect(tab(tom, 'Requests')).toContainText('1');
  expect(sandbox.traffic.requests('/accept/')).toHaveLength(1);
  await button(meetingCards(tom, 'Depot visit'), 'Decline').click();
  await expect(tom.getByText('You have no pending meeting requests')).toBeVisible();

  await expect(meetingCards(page)).toHaveText([/Rain gardens/]);
  await page.clock.fastForward(10_000);
  await tab(page, 'Upcoming').click();
  await expect(meetingCards(page, 'Kerbside survey')).toContainText('Today 15:00-15:20');
  await expect(meetingCards(page, 'Depot visit')).toHaveCount(0);
  await expect(page).toHaveURL(MEETINGS_PATH);

  await tom.goto(`${sandbox.origin}/demo/user/personal-agenda`);
  await expect(tom.getByRole('main').getByRole('listitem')).toHaveText([/Cargo bike pilot/, /Kerbside survey/]);
});

test('an organiser cancels an occurrence and a series, and a guest declines an occurrence', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
}) => {
  const series = meetingsOf(demo).find(({ recurrence_pattern }) => recurrence_pattern);
  Object.assign(series ?? {}, { last_spawn_date: '2026-06-13' });
  const priya = await visitInSecondBrowser(MEETINGS_PATH, { as: CAST.priya });
  await chooseMeetingAction(priya, meetingCards(priya, 'Sat, Jun 13 08:30'), 'Decline Occurrence');
  await expect(meetingCards(priya)).toHaveText([/Thu, Jun 11 08:30-08:50.*Every Day until Sat, Jun 13/, /Fri, Jun 12/]);
  await waitForSubscribers(demo, { person: CAST.priya });

  await visit(MEETINGS_PATH, { as: CAST.maya });
  const checkIns = meetingCards(page, 'Morning check-in');
  await button(checkIns.first(), 'View meeting').click();
  await button(page, 'Cancel meeting').click();
  await button(page, "I've changed my mind").click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  await button(page, 'Cancel meeting').click();
  await button(page, "I'm sure").click();
  await expect(page.locator('pv-meeting-detail')).toHaveCount(0);
  await expect(meetingCards(priya)).toHaveText([/Fri, Jun 12/]);

  await chooseMeetingAction(page, checkIns, 'Edit Occurrence');
  await expect(page.getByText('Amend your meeting occurrence')).toBeVisible();
  await chooseMeetingAction(page, checkIns, 'Cancel Series');
  await button(page, "I'm sure").click();
  await expect(checkIns).toHaveCount(0);
  await expect(page.getByText('Create a new meeting')).toBeVisible();
  await expect(priya.getByText('You have no upcoming meetings')).toBeVisible();
});

test('an open meeting shows when somebody else moves it, and closes when it is cancelled', async ({
  page,
  visit,
  demo,
}) => {
  addRequestToTom(demo, 'Depot visit', '15:30', '15:50');
  const meetings = meetingsOf(demo);
  const meeting = meetings.at(-1);
  meeting?.responses.set(CAST.tom.id, 'ACCEPTED');
  const maya = personById(demo, CAST.maya.id);
  await visit(MEETINGS_PATH, { as: CAST.tom });
  await waitForSubscribers(demo, { person: CAST.tom });
  const detail = page.locator('pv-meeting-detail');
  await button(meetingCards(page, 'Depot visit'), 'View meeting').click();
  await expect(detail).toContainText('15:30-15:50');

  Object.assign(meeting ?? {}, { start: demo.at(0, '16:10'), end: demo.at(0, '16:30') });
  sendMeetingNotification(demo, maya, [CAST.tom.id], 'meeting_updated');
  await expect(detail).toContainText('16:10-16:30');

  await openViaEmptyPage(page, 'user/personal-agenda');
  const row = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Depot visit' });
  await expect(row).toContainText('16:10');
  Object.assign(meeting ?? {}, { start: demo.at(0, '15:30'), end: demo.at(0, '15:50') });
  sendMeetingNotification(demo, maya, [CAST.tom.id], 'meeting_updated');
  await expect(row).toContainText('15:30');
  await openViaEmptyPage(page, 'user/meetings');
  await button(meetingCards(page, 'Depot visit'), 'View meeting').click();
  await expect(detail).toBeVisible();
  meetings.pop();
  sendMeetingNotification(demo, maya, [CAST.tom.id], 'meeting_cancelled');
  await expect(detail).toHaveCount(0);
});

test('a cancelled request disappears with its notification, or at the latest when the user accepts it', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  addRequestToTom(demo, 'Depot visit', '15:30', '15:50');
  addRequestToTom(demo, 'Kerbside survey', '16:00', '16:20');
  const meetings = meetingsOf(demo);
  await visit(`${MEETINGS_PATH}?initialTab=requests`, { as: CAST.tom });
  await waitForSubscribers(demo, { person: CAST.tom });
  await expect(tab(page, 'Requests')).toContainText('2');

  meetings.pop();
  sendMeetingNotification(demo, personById(demo, CAST.maya.id), [CAST.tom.id], 'meeting_cancelled');
  await expect(meetingCards(page)).toHaveText([/Depot visit/]);
  await expect(tab(page, 'Requests')).toContainText('1');
  const release = sandbox.traffic.hold('/accept/');
  await button(meetingCards(page), 'Accept').click();
  meetings.pop();
  release();
  await expect(page.getByText('Meeting Cancelled', { exact: true })).toBeVisible();
  await expect(page.getByText('You have no pending meeting requests')).toBeVisible();
});

test('notes and tags are saved automatically, to the meeting that was open when they were entered', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(MEETINGS_PATH, { as: CAST.maya });
  const notes = page.getByRole('textbox', { name: 'Notes' });
  await button(meetingCards(page, 'Cargo bike pilot'), 'View meeting').click();
  await expect(notes).toHaveValue(/delivery counts/);
  await expectAccessible(page);

  await notes.fill('Three streets ');
  await expect(meetingCards(page, 'Cargo bike pilot')).toContainText('Three streets');
  // Saving keeps the trailing space in the field, so the next word follows it.
  await notes.press('End');
  await notes.pressSequentially('agreed');
  await button(page, 'Funding').click();
  await button(meetingCards(page, 'Thu, Jun 11 08:30'), 'View meeting').click();
  await expect(notes).toHaveValue('');
  await notes.fill('Ask about the slides');
  await button(page.locator('pv-meeting-detail'), 'Close').click();
  await expect.poll(() => sandbox.traffic.requests('/recurring/user_meetings/')[0]?.status).toBe(200);

  await page.reload();
  await expect(meetingCards(page, 'Cargo bike pilot')).toContainText(/Three streets agreed.*Partnership\s*Funding/);
  await expect(meetingCards(page, 'Ask about the slides')).toHaveText([/Thu, Jun 11 08:30/]);
});

test("a meeting's details show a countdown, the button for the call, and when the meeting has ended", async ({
  page,
  visit,
  context,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(/Unsafe (JavaScript )?attempt to initiate navigation/);
  await visit(MEETINGS_PATH, { as: CAST.maya });
  const detail = page.locator('pv-meeting-detail');
  await button(meetingCards(page, 'Thu, Jun 11 08:30'), 'View meeting').click();
  await expect(button(detail, 'Cancel meeting')).toBeVisible();
  await expect(button(detail, 'Join meeting')).toHaveCount(0);

  await page.clock.setSystemTime('2026-06-11T08:26:05+01:00');
  await expect(detail.getByRole('timer')).toHaveText(/03:\d\d\s*Until start/);
  const opened = context.waitForEvent('page');
  await button(detail, 'Join meeting').click();
  const call = await opened;
  const joined = call.getByText('You have joined the call.');
  await expect(joined).toBeVisible();
  await joined.evaluate((text) => text.append(' Priya is speaking.'));
  sandbox.traffic.fail('/join/', { times: 1 });
  await button(detail, 'Join meeting').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(joined).toContainText('Priya is speaking.');
  await expect(call.evaluate('opener.top.location.replace("about:blank")')).rejects.toThrow(
    /permission|denied|insecure/,
  );
  await call.close();

  await page.clock.setSystemTime('2026-06-11T08:31:05+01:00');
  await expect(detail).toContainText(/Meeting in progress.*18:\d\d\s*Remaining/);
  await expect(button(detail, 'Cancel meeting')).toHaveCount(0);

  await page.clock.setSystemTime('2026-06-11T08:51:00+01:00');
  await expect(detail).toContainText(/This meeting has ended.*You met with/);
  await expect(button(detail, 'Join meeting')).toHaveCount(0);
  // Only the browser's clock is past the meeting. On the server's clock, the meeting is still a day away, so the list
  // keeps it.
  await expect(meetingCards(page, 'Thu, Jun 11 08:30')).toBeVisible();
});

test("a group meeting opens its networking room, and a tap on a picture opens the person's page", async ({
  page,
  visit,
  context,
}) => {
  await visit(MEETINGS_PATH, { as: CAST.maya });
  const card = meetingCards(page, 'Virtual Meeting | The Atrium Lounge');
  await expect(card).toContainText(/\+2.*8 participants/);
  const opened = context.waitForEvent('page');
  await button(card, 'Join meeting').click();
  await (await opened).waitForURL(/\/redeem\//);
  await expect(page.locator('pv-meeting-detail')).toContainText('Cool streets working group');

  await button(meetingCards(page, 'Cargo bike pilot'), CAST.tom.name).click();
  await expect(page).toHaveURL(`/demo/people/${CAST.tom.id}`);
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('the availability tab opens on the first day of a future event', async ({ page, visit, demo }) => {
    settingsOf(demo).start = '2027-04-06T08:00:00+01:00';
    await visit(`${MEETINGS_PATH}?initialTab=availability`, { as: CAST.maya });
    await expect(page.getByRole('heading', { name: 'Tuesday 6 Apr' })).toBeVisible();
    await expect(button(page, '09:00 - 09:10')).toBeEnabled();
  });

  test("the user's availability is kept when they switch tabs or saving fails, and is saved as shown", async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const savedTimes = () =>
      unavailableTimesOf(demo)
        .filter(({ person }) => person === CAST.maya.id)
        .map(({ start, end }) => `${start.slice(8, 16)} ${end.slice(11, 16)}`);
    await visit(`${MEETINGS_PATH}?initialTab=availability`, { as: CAST.maya });
    await expect(button(page, '14:00 - 14:10')).toBeDisabled();
    // Waits for the event's booking hours. Until they have loaded, the grid shows the whole day.
    await expect(button(page, '07:00 - 07:10')).toBeHidden();
    await button(page, '09:00 - 09:10').tap();
    await button(page, '09:10 - 09:20').press('Space');
    await expectAccessible(page);

    await tab(page, 'Upcoming').tap();
    await tab(page, 'My Availability').tap();
    await expect(button(page, '09:10 - 09:20')).toHaveAttribute('aria-pressed', 'false');
    sandbox.traffic.fail('PUT ', { times: 1 });
    await button(page, 'Confirm selection').tap();
    await expect(page.getByText(FAILED)).toBeVisible();
    await expect(page.getByRole('main').getByRole('progressbar')).toHaveCount(0);
    await button(page, 'Confirm selection').tap();
    await expect(page.getByText('Meeting availability has been updated')).toBeVisible();
    expect(savedTimes()).toEqual(['10T08:00 08:20', '10T11:30 12:30']);
    await expect(button(page, '09:00 - 09:10')).toHaveAttribute('aria-pressed', 'false');
    await page.clock.fastForward(10_000);

    // Opening the next day saves the current day. The next day has its own "all day" switch.
    const allDay = page.getByRole('switch', { name: 'Available all day' });
    await allDay.tap();
    await button(page, 'View next day').tap();
    await expect(button(page, '11:00 - 11:10')).toBeDisabled();
    await expect(allDay).toBeChecked();
    await expect(button(page, '09:00 - 09:10')).toHaveAttribute('aria-pressed', 'true');
    expect(savedTimes()).toEqual(['10T07:00 07:30', '10T07:50 13:00', '10T13:30 15:20', '10T16:00 18:00']);

    sandbox.traffic.fail('/slots/', { times: 1 });
    await button(page, 'View next day').tap();
    await expect(page.getByRole('main')).toContainText(/Friday 12 Jun.*Something went wrong/);
    await expect(page.locator('pv-meeting-time-segment')).toHaveCount(0);
    await page.clock.fastForward(10_000);
  });

  test('completed meetings load after a failure, page by page, and can be downloaded as a report', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    const series = meetingsOf(demo).find(({ recurrence_pattern }) => recurrence_pattern);
    Object.assign(series ?? {}, { start: demo.at(-11, '08:30'), end: demo.at(-11, '08:50') });
    const endFault = sandbox.traffic.fail('/mbookings/meetings/');
    await visit(`${MEETINGS_PATH}?initialTab=completed`, { as: CAST.maya });
    await expect(page.getByRole('main').getByText('Something went wrong', { exact: true })).toBeVisible();
    await expect(page.getByText(FAILED)).toHaveCount(1);
    await page.clock.fastForward(10_000);

    endFault();
    await tab(page, 'Completed').tap();
    await expect(meetingCards(page)).toHaveCount(10);
    await meetingCards(page).last().scrollIntoViewIfNeeded();
    await expect(meetingCards(page)).toHaveCount(13);

    const view = button(meetingCards(page).last(), 'View meeting');
    await view.press('Enter');
    await expect(meetingCards(page)).toHaveCount(0);
    await button(page, 'Close').press('Enter');
    await expect(view).toBeFocused();
    await expect(view).toBeInViewport();

    const downloaded = page.waitForEvent('download');
    await button(page, 'Download report').tap();
    expect((await downloaded).suggestedFilename()).toMatch(/^meetings-demo-.*\.csv$/);
  });

  test("a request lists its participants, and can't be accepted if its organiser can no longer book meetings", async ({
    page,
    visit,
    demo,
  }) => {
    personById(demo, 15).meeting_booking_allowed = false;
    await visit(`${MEETINGS_PATH}?initialTab=requests`, { as: CAST.maya });
    const card = meetingCards(page, 'Open data for night buses');
    await expect(button(card, 'Decline')).toBeVisible();
    await expect(button(card, 'Accept')).toHaveCount(0);
    await button(card, '3 participants').tap();
    await expect(page.getByRole('dialog').getByRole('listitem')).toHaveText([
      /no longer available/,
      /Meeting Accepted/,
    ]);
  });

  test('a double tap on Decline declines one request, but not the request that moves into its place', async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    for (const [subject, hour] of Object.entries({ 'Kerbside survey': 15, 'Depot visit': 16, 'Tram tender': 17 }))
      addRequestToTom(demo, subject, `${hour}:00`, `${hour}:20`);
    await visit(`${MEETINGS_PATH}?initialTab=requests`, { as: CAST.tom });
    await expect(meetingCards(page)).toHaveCount(3);
    await page.clock.setFixedTime(sandbox.now().toMillis());

    const tap = await prepareTap(page, button(meetingCards(page).first(), 'Decline'));
    await tap();
    await expect(meetingCards(page)).toHaveCount(2);
    await tap();
    await button(meetingCards(page).last(), 'Accept').tap();
    await expect(meetingCards(page)).toHaveCount(1);
    expect(sandbox.traffic.requests(/\/(accept|reject)\/$/)).toHaveLength(2);
  });

  test('the Back button returns from a meeting or the form to the list, and then to the previous page', async ({
    page,
    visit,
  }) => {
    const subject = page.getByRole('textbox', { name: 'Meeting Subject' });
    await visit(AGENDA, { as: CAST.maya });
    await page.getByRole('listitem').getByRole('button', { name: 'Cargo bike pilot' }).tap();
    await button(meetingCards(page, 'Cargo bike pilot'), 'View meeting').tap();
    await button(page, 'Cancel meeting').tap();
    await expect(page.getByRole('alertdialog')).toBeVisible();
    await page.goBack();
    await expect(page.getByRole('alertdialog')).toHaveCount(0);
    await expect(page.locator('pv-meeting-detail')).toBeVisible();
    await page.goBack();
    await expect(meetingCards(page, 'Cargo bike pilot')).toBeVisible();

    for (const back of [() => page.goBack(), () => button(page, 'Navigation Back').tap()]) {
      await button(page, 'Schedule New Meeting').tap();
      await subject.pressSequentially('Tram ');
      await back();
      await expect(subject).toHaveCount(0);
      await expect(page).toHaveURL(MEETINGS_PATH);
    }
    await button(page, 'Schedule New Meeting').tap();
    await expect(subject).toHaveValue('Tram Tram ');
    await button(page, 'Navigation Back').tap();
    await page.goBack();
    await expect(page).toHaveURL(AGENDA);
  });

  test('"My Meetings" shows the lists, even if the form or a meeting is open', async ({ page, visit }) => {
    const subject = page.getByRole('textbox', { name: 'Meeting Subject' });
    const openFormForTom = async () => {
      await page.getByRole('button', { name: 'Meeting', exact: true }).tap();
      await expect(subject).toBeVisible();
    };
    await visit('/demo/people/2', { as: CAST.maya });
    await openFormForTom();
    await subject.fill('Tram');
    await button(page, 'Profile').tap();
    await button(page, 'My Meetings').tap();
    await expect(subject).toHaveCount(0);
    await button(meetingCards(page, 'Cargo bike pilot'), 'View meeting').tap();
    await button(page, 'Profile').tap();
    await button(page, 'My Meetings').tap();
    await expect(page.locator('pv-meeting-detail')).toHaveCount(0);

    await button(page, 'Navigation Back').tap();
    await openFormForTom();
    await expect(subject).toHaveValue('Tram');
  });

  test('a notification opens the list with the new request, even if a meeting or another list is open', async ({
    page,
    visit,
    demo,
  }) => {
    await visit(MEETINGS_PATH, { as: CAST.tom });
    await waitForSubscribers(demo, { person: CAST.tom });
    const openRequest = async (subject: string) => {
      addRequestToTom(demo, subject, '15:00', '15:20');
      sendMeetingNotification(demo, personById(demo, CAST.maya.id), [CAST.tom.id], 'invite_sent');
      await button(page, /Open my meetings/).tap();
      await expect(meetingCards(page, subject)).toBeVisible();
      await page.clock.fastForward(10_000);
    };

    await button(meetingCards(page, 'Cargo bike pilot'), 'View meeting').tap();
    await expect(page.locator('pv-meeting-detail')).toBeVisible();
    await openRequest('Kerbside survey');
    await button(page, 'Sent').tap();
    await expect(page.getByText('You have no sent meeting requests')).toBeVisible();
    await openRequest('Depot visit');

    await tab(page, 'Upcoming').tap();
    await button(meetingCards(page, 'Cargo bike pilot'), 'View meeting').tap();
    await page.goBack();
    await expect(meetingCards(page, 'Cargo bike pilot')).toBeVisible();
  });
});
