import type { Page } from '@playwright/test';
import { meetingConfigOf } from '@sandbox/features/meeting-config/records';
import { meetingsOf, unavailableTimesOf } from '@sandbox/features/meetings/records';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { meetingCards, chooseMeetingAction, MEETINGS_PATH } from '../support/meeting-steps';
import { openViaEmptyPage } from '../support/navigation';

const CREATE = 'POST /api/apps/demo/mbookings/meetings/';
const SENT = 'Your meeting request has been sent';
const TODAY = '2026-06-10';
const TOMORROW = '2026-06-11';

const form = (page: Page) => page.locator('pv-meeting-form');
const field = (page: Page, name: string) => form(page).getByLabel(name, { exact: true });
const select = (page: Page, name: string) => form(page).getByRole('combobox', { name });
const selectedPeople = (page: Page) => form(page).getByRole('listitem');
const availablePeople = (page: Page) =>
  form(page).getByRole('group', { name: 'Choose a person to meet' }).getByRole('button');
const timeField = (page: Page) => button(form(page), /^Time/);
const picker = (page: Page) => page.locator('pv-time-picker-dialog');
const segment = (page: Page, start: string) => button(picker(page), new RegExp(`^${start} -`));
const send = (page: Page) => button(page, 'Send Invitation').click();

async function addPerson(page: Page, name: string) {
  await button(page, /Choose a person to meet|Add more people/).click();
  await page.getByRole('searchbox', { name: 'Choose or find a person' }).fill(`${name} `);
  await availablePeople(page).filter({ hasText: name }).click();
}

async function selectTime(page: Page, date: string, ...taps: string[]) {
  await field(page, 'Date').fill(date);
  await timeField(page).click();
  for (const start of taps) await segment(page, start).click();
  await button(page, 'Confirm selection').click();
  await expect(picker(page)).toHaveCount(0);
}

test('a double tap books a meeting once, at a time when the invitee is free, and the invitee accepts it', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  const tom = await visitInSecondBrowser(`${MEETINGS_PATH}?initialTab=requests`, { as: CAST.tom });
  await waitForSubscribers(demo, { person: CAST.tom });
  await visit(MEETINGS_PATH, { as: CAST.maya });
  await field(page, 'Meeting Subject').fill('Kerbside survey');
  await expect(form(page)).toContainText('15/128');
  await addPerson(page, CAST.tom.name);
  await select(page, 'Choose event location').selectOption('Roof Terrace');
  await field(page, 'Date').fill(TODAY);
  await expectAccessible(page);
  await page.setViewportSize({ width: 820, height: 1180 });
  await expect(page.locator('pv-meeting-list')).toBeHidden();
  await page.setViewportSize({ width: 1180, height: 820 });

  await timeField(page).dblclick();
  await expect(picker(page)).toContainText(/Tom Lindqvist's availability.*Maximum meeting length is 60 minutes/);
  for (const pastOrBusy of ['10:10', '14:00', '17:00']) await expect(segment(page, pastOrBusy)).toBeDisabled();
  await expect(segment(page, '10:20')).toBeInViewport();
  await segment(page, '16:40').click();
  await segment(page, '16:50').click();
  await expect(picker(page)).toContainText(/16:40 - 17:00\s*20 mins/);
  await expectAccessible(page);
  await button(page, 'Confirm selection').click();
  await expect(timeField(page)).toContainText('16:40 - 17:00');

  const release = sandbox.traffic.hold(CREATE);
  await button(page, 'Send Invitation').dblclick();
  release();
  await expect(page.getByText(SENT)).toBeVisible();
  expect(sandbox.traffic.requests(CREATE).map(({ body }) => body)).toMatchObject([
    { start: '2026-06-10T15:40:00.000Z', end: '2026-06-10T16:00:00.000Z', location_id: 4, virtual: false },
  ]);
  await expect(field(page, 'Meeting Subject')).toHaveValue('');
  await expect(selectedPeople(page)).toHaveCount(0);

  await expect(tom.getByText('Maya Okafor would like to schedule a meeting with you')).toBeVisible();
  await button(meetingCards(tom, 'Kerbside survey'), 'Accept').click();
  await expect(meetingCards(page, 'Kerbside survey')).toContainText(/Today 16:40-17:00.*Roof Terrace/);
});

test('a keyboard user finds people in a paged list, and books a daily group meeting in a networking room', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(`${MEETINGS_PATH}?personId=${CAST.tom.id}`, { as: CAST.maya });
  await expect(selectedPeople(page)).toHaveText([/Tom Lindqvist/]);
  await button(page, 'Add more people').press('Enter');
  await availablePeople(page).nth(17).focus();
  await availablePeople(page).last().scrollIntoViewIfNeeded();
  await expect(availablePeople(page).nth(30)).toBeAttached();

  const search = page.getByRole('searchbox', { name: 'Choose or find a person' });
  await search.fill('Okafor');
  await expect(availablePeople(page).nth(10)).not.toBeAttached();
  await expect(availablePeople(page).filter({ hasText: CAST.maya.name })).toHaveCount(0);
  const release = sandbox.traffic.hold('search=Raman');
  await search.fill('Raman');
  await expect(availablePeople(page), 'people who were found before').toHaveCount(0);
  release();
  await availablePeople(page).filter({ hasText: CAST.priya.name }).press('Enter');
  await expect(search).toBeFocused();

  await page.getByRole('radio', { name: 'Virtual meeting' }).check();
  await select(page, 'Choose virtual meeting').selectOption('Mobility Roundtable');
  await field(page, 'Date').fill(TODAY);
  await timeField(page).press('Enter');
  await segment(page, '16:50').press('Enter');
  const people = picker(page).getByRole('listitem');
  await expect(people).toHaveText([/Lindqvist: Available/, /Raman: Available/]);
  await page.keyboard.press('Tab');
  await page.keyboard.press('Space');
  await expect(people).toHaveText([/Lindqvist: Unavailable/, /Raman: Available/]);
  await expect(page.getByText('1 person unavailable')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Confirm selection').press('Enter');
  await expect(timeField(page)).toBeFocused();

  await select(page, 'Recurrence').selectOption('Every Day');
  await field(page, 'Repeat Until').fill(TOMORROW);
  await send(page);
  await expect(page.getByText(SENT)).toBeVisible();
  expect(sandbox.traffic.requests(CREATE)[0]?.body).toMatchObject({
    end: '2026-06-10T16:10:00.000Z',
    rondelo_room_id: 2,
    virtual_platform: 'SS',
    recurrence_pattern: '* * *',
    last_spawn_date: TOMORROW,
  });
  expect(sandbox.traffic.requests('/meeting_invitees/')[0]?.body).toEqual(['2', '3']);
});

test("a person preselected from their page stays selected when the user clears the form's text", async ({
  page,
  visit,
}) => {
  await visit(`${MEETINGS_PATH}?personId=${CAST.tom.id}`, { as: CAST.maya });
  await expect(selectedPeople(page)).toHaveText([/Tom Lindqvist/]);
  await field(page, 'Meeting Subject').fill('Kerbside survey');
  await openViaEmptyPage(page, 'user/meetings');
  await field(page, 'Meeting Subject').fill('');
  await expect(form(page)).toContainText('0/128');
  await expect(selectedPeople(page)).toHaveText([/Tom Lindqvist/]);
});

test("a company's page opens the form for its representatives, even if the event's settings load late", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/company/2', { as: CAST.maya });
  await button(page, 'Schedule Meeting').click();
  await expect(field(page, 'Suggest a meeting place')).toHaveValue('Expo Floor');
  await expect(page).toHaveURL(MEETINGS_PATH);

  const release = sandbox.traffic.hold('/mbookings/integration/');
  await visit(`${MEETINGS_PATH}?companyId=2`);
  await expect(field(page, 'Suggest a meeting place')).toHaveValue('Expo Floor');
  await field(page, 'Meeting Subject').fill('Docks for the estate');
  await expect(button(page, 'Switch to Attendee Meeting')).toHaveCount(0);
  release();
  await expect(button(page, 'Switch to Attendee Meeting')).toBeVisible();
  await expect(form(page)).toContainText('Veloway');

  await button(page, 'Choose a person to meet').click();
  await availablePeople(page).first().click();
  await expect(availablePeople(page)).toHaveCount(2);
  await button(page, 'Choose a different company').click();
  await page.keyboard.type('canopy ');
  await expectAccessible(page);
  await button(form(page), /^Canopy Works/).click();
  await expect(selectedPeople(page)).toHaveCount(0);
  const { first_name, last_name } = personById(demo, 30);
  await addPerson(page, `${first_name} ${last_name}`);
  await selectTime(page, TOMORROW, '09:00');
  await send(page);
  await expect(page.getByText(SENT)).toBeVisible();
  expect(meetingsOf(demo).at(-1)).toMatchObject({
    subject: 'Docks for the estate',
    company_id: 3,
    suggested_meeting_place: 'Expo Floor',
  });
});

test('a single meeting, an occurrence and a series can be edited', async ({ page, visit, demo, sandbox }) => {
  Object.assign(meetingsOf(demo).find(({ recurrence_pattern }) => recurrence_pattern) ?? {}, {
    virtual: false,
    virtual_platform: null,
    location_id: 3,
  });
  await visit(MEETINGS_PATH, { as: CAST.maya });

  await chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  await expect(page.getByRole('heading', { name: 'Amend your meeting' })).toBeVisible();
  await selectTime(page, TODAY);
  await expect(timeField(page)).toContainText('14:00 - 14:30');
  await selectTime(page, TODAY, '14:00', '14:30');
  await button(page, 'Clear the location').click();
  await addPerson(page, CAST.priya.name);
  const release = sandbox.traffic.hold('GET /api/apps/demo/mbookings/meetings/');
  await send(page);
  await expect(page.getByRole('heading', { name: 'Create a new meeting' })).toBeVisible();
  await expect(field(page, 'Meeting Subject')).toHaveValue('');
  release();
  await expect(meetingCards(page, 'Cargo bike pilot')).toContainText('14:10-14:40');
  await expect(meetingCards(page, 'Cargo bike pilot')).not.toContainText('Meeting Pod 1');

  await chooseMeetingAction(page, meetingCards(page, 'Thu, Jun 11 08:30'), 'Edit Occurrence');
  await expect(form(page)).toContainText(/Amend your meeting occurrence.*You can only edit the recurring details/s);
  await expect(select(page, 'Recurrence')).toBeDisabled();
  await field(page, 'Meeting Subject').fill('Closing day check-in');
  await send(page);
  await expect(meetingCards(page, 'check-in')).toHaveText([/Closing day/, /Morning/]);

  await chooseMeetingAction(page, meetingCards(page, 'Morning check-in'), 'Edit Series');
  await expect(select(page, 'Choose event location').locator(':checked')).toHaveText('The Atrium Café');
  await expect(field(page, 'Meeting Subject')).toBeFocused();
  // The series began yesterday, so its time can't be changed. Confirming the time picker must keep this time.
  await addPerson(page, CAST.tom.name);
  await timeField(page).click();
  await button(page, 'Confirm selection').click();
  await expect(timeField(page)).toContainText('08:30 - 08:50');
  await button(page, `Remove ${CAST.tom.name}`).click();
  await field(page, 'Meeting Subject').fill('Coffee');
  await send(page);
  await button(page, 'Proceed').click();
  await expect(page.getByRole('heading', { name: 'Create a new meeting' })).toBeVisible();
  await expect(meetingCards(page, 'Coffee')).toHaveText([/The Atrium Café/, /The Atrium Café/]);
  expect(sandbox.traffic.requests('meeting_invitees/').map(({ body }) => body)).toEqual([['2', '3']]);
});

test("only the event's dates and free times can be selected, and a time that is taken meanwhile is cleared", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const makeBusy = ({ id }: { id: number }, day: number, from: string, to: string) =>
    unavailableTimesOf(demo).push({ person: id, start: demo.at(day, from), end: demo.at(day, to) });
  makeBusy(CAST.tom, 1, '16:00', '17:00');
  await visit(`${MEETINGS_PATH}?personId=${CAST.tom.id}`, { as: CAST.maya });
  await selectTime(page, TOMORROW, '09:00');
  // Today, 09:00 has passed, so the app must clear it.
  await selectTime(page, TODAY, '16:00');
  // A user who types 10 June as 10/06 into a month-first field gets this date.
  await field(page, 'Date').fill('2026-10-06');
  for (const control of [timeField(page), button(page, 'Send Invitation')]) {
    await control.click();
    await expect(field(page, 'Date')).toBeFocused();
    await field(page, 'Meeting Subject').focus();
  }
  await expect(picker(page)).toHaveCount(0);
  expect(sandbox.traffic.requests(CREATE)).toEqual([]);
  await field(page, 'Date').fill(TOMORROW);
  await expect(timeField(page)).toContainText('16:00');
  await timeField(page).click();
  await expect(segment(page, '16:00')).toBeDisabled();
  await segment(page, '15:00').click();
  await button(page, 'Confirm selection').click();
  await expect(timeField(page)).toContainText('15:00');
  makeBusy(CAST.tom, 1, '15:00', '15:30');
  await timeField(page).click();
  await expect(segment(page, '15:00')).toBeDisabled();
  await button(page, 'Confirm selection').click();
  await expect(timeField(page)).not.toContainText('15:00');

  makeBusy(CAST.priya, 0, '14:00', '15:00');
  await chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  await button(page, 'Remove Tom Lindqvist').click();
  await addPerson(page, CAST.priya.name);
  await timeField(page).click();
  await expect(segment(page, '14:00')).toBeDisabled();
  await button(page, 'Confirm selection').click();
});

test('an unsent edit is marked as unsaved when the user returns, and can be discarded', async ({
  page,
  visit,
  sandbox,
}) => {
  const edit = () => chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  const unsaved = page.getByText('Unsaved Changes');
  await visit(MEETINGS_PATH, { as: CAST.maya });
  await edit();
  await field(page, 'Date').fill(TOMORROW);
  await expect(timeField(page)).toContainText('14:00 - 14:30');
  await field(page, 'Date').fill(TODAY);
  await expect(unsaved).toHaveCount(0);
  await field(page, 'Date').fill(TOMORROW);
  await button(page, 'Remove Tom Lindqvist').click();

  await openViaEmptyPage(page, 'user/meetings');
  await edit();
  await expect(unsaved).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Discard changes').click();
  await button(page, 'Confirm').click();
  await expect(unsaved).toHaveCount(0);
  await field(page, 'Description').fill('Bring chalk');
  const release = sandbox.traffic.hold('PATCH ');
  await send(page);
  await expect(unsaved).toHaveCount(0);
  release();
  await expect(meetingCards(page, 'Bring chalk')).toContainText(/Tom Lindqvist.*Today 14:00-14:30/);
});

test("an invitation's draft is kept while the user views or edits a meeting, or opens another page", async ({
  page,
  visit,
}) => {
  await visit(MEETINGS_PATH, { as: CAST.maya });
  const subject = field(page, 'Meeting Subject');
  await field(page, 'Description').focus();
  await button(page, 'Schedule New Meeting').click();
  await expect(subject).toBeFocused();
  await subject.fill('Kerbside survey');
  await addPerson(page, CAST.tom.name);
  const expectDraft = async () => {
    await expect(subject).toHaveValue('Kerbside survey');
    await expect(selectedPeople(page)).toHaveText([/Tom Lindqvist/]);
  };

  await button(meetingCards(page, 'Cargo bike pilot'), 'View meeting').click();
  await button(page.locator('pv-meeting-detail'), 'Close').click();
  await expectDraft();

  await chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  await expect(subject).toHaveValue('Cargo bike pilot');
  await expect(subject).toBeFocused();
  await button(form(page), 'Cancel').click();
  await expectDraft();

  await page.getByRole('link', { name: 'Documents' }).click();
  await expect(page).toHaveURL(/\/document/);
  await page.goBack();
  await expectDraft();
  await button(page, 'Switch to Exhibitor Meeting').click();
  await expect(page.getByRole('searchbox', { name: 'Select a company to meet with' })).toBeVisible();
  await expect(subject).toHaveValue('Kerbside survey');
  await button(form(page), 'Cancel').click();
  await expect(subject).toHaveValue('');
});

test("each person's invitation has its own draft", async ({ page, visit }) => {
  await visit(MEETINGS_PATH, { as: CAST.maya });
  const subject = field(page, 'Meeting Subject');
  const meet = async ({ id, name }: { id: number; name: string }) => {
    await openViaEmptyPage(page, `people/${id}`);
    await button(page.getByRole('main'), 'Meeting').click();
    await expect(selectedPeople(page)).toHaveText([new RegExp(name)]);
  };
  await addPerson(page, CAST.tom.name);
  await subject.fill('Kerbside survey');
  await field(page, 'Date').fill(TODAY);

  await meet(CAST.priya);
  await expect(subject).toHaveValue('');
  await subject.fill('Docks for the estate');
  await meet(CAST.tom);
  await expect(subject).toHaveValue('Kerbside survey');
  await expect(field(page, 'Date')).toHaveValue(TODAY);
  await meet(CAST.priya);
  await expect(subject).toHaveValue('Docks for the estate');
  await page.reload();
  await expect(subject).toHaveValue('Docks for the estate');
});

test("the form follows the event's settings, and ids in the URL can't change its request paths", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  Object.assign(meetingConfigOf(demo), {
    delegate_to_delegate: false,
    meeting_type: 'virtual_only',
    vavur_idizovis_allowed: false,
  });
  await visit(`${MEETINGS_PATH}?personId=..%2Fme&companyId=2%2F..&initialTab=completed`, { as: CAST.maya });
  await expect(page.getByRole('searchbox', { name: 'Select a company to meet with' })).toBeVisible();
  await expect(select(page, 'Choose virtual meeting').getByRole('option')).toHaveText(['Video meeting']);
  await expect(form(page).getByText(/Switch to|In-Person|Choose event location/)).toHaveCount(0);
  await expect(page).toHaveURL(MEETINGS_PATH);
  await expect(meetingCards(page, 'Funding for school streets')).toBeVisible();
  expect(sandbox.traffic.requests(/\.\.|companies\/2/)).toEqual([]);
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test("the form opens from a person's page, shows why an invitation is rejected, and keeps its input", async ({
    page,
    visit,
    sandbox,
  }) => {
    const expectRejection = async (reason: string) => {
      await send(page);
      await expect(page.getByText(reason)).toBeVisible();
      await page.clock.fastForward(10_000);
    };
    await visit(`/demo/people/${CAST.tom.id}`, { as: CAST.maya });
    const endPeopleFault = sandbox.traffic.fail('/uncached-table/', { status: 404 });
    await button(page, 'Meeting').tap();
    await expect(selectedPeople(page)).toHaveText([/Tom Lindqvist/]);
    await expect(page).toHaveURL(MEETINGS_PATH);
    await field(page, 'Description').fill('Twenty minutes on loading bays?');
    await selectTime(page, TODAY, '11:00');

    await button(page, 'Remove Tom Lindqvist').tap();
    await expectRejection('You must select a person before creating a meeting');
    await button(page, 'Choose a person to meet').tap();
    await expect(page.getByText('Something went wrong')).toHaveCount(1);
    endPeopleFault();
    await addPerson(page, CAST.priya.name);
    await field(page, 'Date').fill(TODAY);
    await expectRejection('You must select a date and time before creating a meeting');

    await timeField(page).tap();
    await segment(page, '11:30').tap();
    await button(page, 'Confirm selection').tap();
    sandbox.traffic.fail(CREATE, { status: 400, times: 1 });
    await expectRejection('Whoops! Something went wrong whilst carrying out your request');
    await send(page);
    await expect(page.getByText(SENT)).toBeVisible();
    expect(sandbox.traffic.requests(CREATE)[1]?.body).toMatchObject({
      start: '2026-06-10T10:30:00.000Z',
      invite_message: 'Twenty minutes on loading bays?',
    });

    await button(form(page), 'Cancel').tap();
    await expect(button(page, 'Schedule New Meeting')).toBeVisible();
  });
});
