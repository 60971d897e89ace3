import type { Page } from '@playwright/test';
import { meetingsOf, unavailableTimesOf } from '@sandbox/features/meetings/records';
import { CAST } from '@sandbox/platform/cast';
import { hideTabBriefly } from '../support/clock';
import { expect, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { meetingCards, chooseMeetingAction, MEETINGS_PATH } from '../support/meeting-steps';
import { navigateInApp } from '../support/navigation';

const notes = (page: Page) => page.getByRole('textbox', { name: 'Notes' });
const subject = (page: Page) => page.getByRole('textbox', { name: 'Meeting Subject' });

for (const { name, card } of [
  { name: 'a meeting', card: 'Cargo bike pilot' },
  { name: 'an occurrence of a series', card: 'Thu, Jun 11 08:30' },
]) {
  test(`notes on ${name} survive a change on another device, and two devices’ texts are merged`, async ({
    demo,
    sandbox,
    page: phone,
    visit,
    visitInSecondBrowser,
  }) => {
    await visit(MEETINGS_PATH, { as: CAST.maya });
    await button(meetingCards(phone, card), 'View meeting').click();
    await waitForSubscribers(demo, { person: CAST.maya });
    const laptop = await visitInSecondBrowser(MEETINGS_PATH, { as: CAST.maya });
    await button(meetingCards(laptop, card), 'View meeting').click();
    const stored = () => sandbox.traffic.requests('/user_meetings/').map(({ body, status }) => ({ body, status }));

    await notes(laptop).fill('Bring chalk');
    await expect.poll(stored).toMatchObject([{ status: 200 }]);
    await button(phone, 'Funding').click();
    await expect(notes(phone)).toHaveValue('Bring chalk');
    await expect.poll(stored).toMatchObject([{}, { body: { notes: 'Bring chalk' }, status: 200 }]);

    await notes(laptop).fill('Bring chalk and tape');
    await expect.poll(stored).toHaveLength(3);
    await notes(phone).fill('Bring chalk, two colours');
    await expect(phone.getByText('changed elsewhere meanwhile')).toBeVisible();
    await expect(notes(phone)).toHaveValue('Bring chalk and tape\n\nBring chalk, two colours');
    await expect(button(phone, 'Funding')).toHaveAttribute('aria-pressed', 'true');

    await notes(laptop).fill('Nothing to bring');
    await expect.poll(stored).toHaveLength(5);
    // After three minutes without a connection, the phone refetches the meetings, as it does after it has been asleep.
    sandbox.realtime.dropConnections();
    sandbox.advanceClock({ minutes: 3 });
    await expect(async () => {
      await phone.clock.fastForward(5000);
      await expect(notes(phone)).toHaveValue(/Nothing to bring/, { timeout: 1000 });
    }).toPass();
  });
}

test('an invitee can save notes even if the server rejects the request for the meeting', async ({
  page,
  visit,
  sandbox,
}) => {
  sandbox.traffic.fail('GET /api/apps/demo/mbookings/meeting/', { status: 403 });
  await visit(MEETINGS_PATH, { as: CAST.maya });
  await button(meetingCards(page, 'Cool streets working group'), 'View meeting').click();
  await notes(page).fill('Bring chalk');
  await page.clock.fastForward(1000);
  await expect
    .poll(() => sandbox.traffic.requests('/user_meetings/').map(({ body }) => body))
    .toMatchObject([{ notes: 'Bring chalk' }]);
  await expect(notes(page)).toHaveValue('Bring chalk');
  await expect(page.getByText('You do not have access')).toHaveCount(0);
});

test('if another device has changed the subject, an edited meeting is sent only after a second tap', async ({
  page,
  visit,
  demo,
}) => {
  const meeting = meetingsOf(demo).find(({ subject: text }) => text === 'Cargo bike pilot');
  await visit(MEETINGS_PATH, { as: CAST.maya });
  await chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  await subject(page).fill('Cargo bikes, phone');
  Object.assign(meeting ?? {}, { subject: 'Cargo bikes, laptop' });
  await button(page, 'Send Invitation').click();
  await expect(page.getByText('changed elsewhere meanwhile')).toBeVisible();
  await expect(subject(page)).toHaveValue('Cargo bikes, laptop / Cargo bikes, phone');
  expect(meeting?.subject).toBe('Cargo bikes, laptop');

  await subject(page).fill('Cargo bikes');
  await button(page, 'Send Invitation').click();
  await expect.poll(() => meeting?.subject).toBe('Cargo bikes');
});

test('sending an edited meeting keeps the location that another device has changed', async ({
  page: phone,
  visit,
  visitInSecondBrowser,
}) => {
  await visit(MEETINGS_PATH, { as: CAST.maya });
  const laptop = await visitInSecondBrowser(MEETINGS_PATH, { as: CAST.maya });
  for (const page of [phone, laptop])
    await chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  await laptop.getByLabel('Choose event location').selectOption('Roof Terrace');
  await button(laptop, 'Send Invitation').click();
  await expect(meetingCards(laptop, 'Roof Terrace')).toBeVisible();

  await subject(phone).fill('Cargo bikes, three streets');
  await button(phone, 'Send Invitation').click();
  await expect(meetingCards(phone, 'Cargo bikes, three streets')).toContainText('Roof Terrace');
});

test('an edited meeting is sent even if the user opens another event meanwhile', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  await visit(MEETINGS_PATH, { as: CAST.maya });
  await chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  await subject(page).fill('Three streets');
  const release = sandbox.traffic.hold('GET /api/apps/demo/mbookings/meeting/');
  await button(page, 'Send Invitation').click();
  await navigateInApp(page, '/tabs');
  await expect(subject(page)).toHaveCount(0);
  release();
  await expect.poll(() => meetingsOf(demo).map((meeting) => meeting.subject)).toContain('Three streets');
  await expect(page).toHaveURL(/\/tabs\/./);
});

test('saving the availability keeps the times that another device has made unavailable', async ({
  page,
  visit,
  demo,
}) => {
  await visit(`${MEETINGS_PATH}?initialTab=availability`, { as: CAST.maya });
  const fourOClock = button(page, '16:00 - 16:10');
  await expect(fourOClock).toHaveAttribute('aria-pressed', 'true');
  await button(page, '09:00 - 09:10').click();
  const makeUnavailable = (start: string, end: string) =>
    unavailableTimesOf(demo).push({ person: CAST.maya.id, start: demo.at(0, start), end: demo.at(0, end) });
  makeUnavailable('16:00', '16:10');
  await hideTabBriefly(page);
  await page.clock.runFor(2500);
  await expect(fourOClock).toHaveAttribute('aria-pressed', 'false');

  makeUnavailable('17:00', '17:10');
  await button(page, 'Confirm selection').click();
  await expect(page.getByText('Meeting availability has been updated')).toBeVisible();
  await expect(button(page, '17:00 - 17:10')).toHaveAttribute('aria-pressed', 'false');
  const stored = unavailableTimesOf(demo).map(({ start }) => Date.parse(start));
  expect(stored).toEqual(
    expect.arrayContaining(['09:00', '16:00', '17:00'].map((time) => Date.parse(demo.at(0, time)))),
  );
});
