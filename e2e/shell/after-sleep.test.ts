import { sessionsOf } from '@sandbox/features/agenda/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { suspendUntil } from '../support/clock';
import { expect, PHONE, test } from '../support/journey';

const AGENDA = '/demo/modules/2/agenda';
const MORNING = '2026-06-11T08:00:00+01:00';

test('a session page shows tabs, speakers and a Zoom meeting that were added while the device slept', async ({
  page,
  visit,
  demo,
}) => {
  const session = findByIdOr404(sessionsOf(demo), 204);
  Object.assign(session, { chat_enabled: false, notes_enabled: false, speakers: [] });
  await visit(`${AGENDA}/session/204`, { as: CAST.maya });
  await page.getByText('Harbour district master plan').waitFor();
  await expect(page.getByRole('tab')).toHaveCount(0);

  const { speakers } = findByIdOr404(sessionsOf(demo), 203);
  Object.assign(session, { livepoll: 1, qanda: 1, chat_enabled: true, zoom_meeting: 1, speakers });
  await suspendUntil(page, '2026-06-10T10:30:00+01:00');
  await expect(page.getByRole('tab')).toHaveText([/Chat/, /Q&A/, /Poll/]);
  await expect(page.getByLabel('Say something...')).toBeVisible();
  const meeting = page.frameLocator('[title="Zoom session"]').getByRole('status');
  await expect(meeting).toContainText('is in meeting 84120553901');
  await expect(page.getByRole('heading', { name: 'Speakers' })).toBeVisible();

  Object.assign(session, { zoom_meeting: null, zoom_webinar: 1 });
  await suspendUntil(page, '2026-06-10T10:35:00+01:00');
  await expect(meeting).toContainText('is in meeting 91377204668');
});

test('tabs that were added to a session while the device slept also show when the window gets wider', async ({
  page,
  visit,
  demo,
}) => {
  const session = findByIdOr404(sessionsOf(demo), 204);
  Object.assign(session, { chat_enabled: false, notes_enabled: false });
  await page.setViewportSize({ width: 800, height: 900 });
  await visit(`${AGENDA}/session/204`, { as: CAST.maya });
  await page.getByText('Harbour district master plan').waitFor();

  Object.assign(session, { chat_enabled: true, qanda: 1 });
  await suspendUntil(page, '2026-06-10T10:30:00+01:00');
  await expect(page.getByRole('tab')).toHaveText([/Content/, /Chat/, /Q&A/]);
  await page.setViewportSize({ width: 1440, height: 900 });
  await expect(page.getByRole('tab')).toHaveText([/Chat/, /Q&A/]);
});

test('a call and a recorded session that were moved to an earlier time start at that time', async ({
  page,
  visit,
  demo,
}) => {
  const [call, recorded] = [203, 209].map((id) => findByIdOr404(sessionsOf(demo), id));
  Object.assign(call ?? {}, { livestream: null, video_call: 9, start: demo.inMinutes(90), end: demo.inMinutes(150) });
  Object.assign(recorded ?? {}, { start: demo.inMinutes(90), video: { ...recorded?.video, duration: 3600 } });
  await visit(`${AGENDA}/session/203`, { as: CAST.maya });
  await expect(page.getByText('This session has not started yet.')).toBeVisible();
  Object.assign(call ?? {}, { start: demo.inMinutes(15) });
  await suspendUntil(page, '2026-06-10T10:20:00+01:00');
  await page.clock.fastForward('11:00');
  await expect(page.frameLocator('[title="Video call"]').getByText('You have joined the call.')).toBeVisible();

  await visit(`${AGENDA}/session/209`, { as: CAST.maya });
  await expect(page.getByText('This stream is not live at the moment')).toBeVisible();
  Object.assign(recorded ?? {}, { start: demo.inMinutes(30) });
  await suspendUntil(page, '2026-06-10T10:50:00+01:00');
  await expect(page.locator('mux-player')).toHaveAttribute('start-time', /^\d{3}/, { timeout: 30_000 });
});

test.describe('after a phone has slept', () => {
  test.use(PHONE);

  test('the agenda switches to the new day', async ({ page, visit }) => {
    await visit(`${AGENDA}/list`, { as: CAST.maya });
    await expect(page.getByRole('heading', { name: '10 June 2026' })).toBeVisible();
    await suspendUntil(page, MORNING);
    await expect(page.getByRole('heading', { name: '11 June 2026' })).toBeVisible();
  });

  test('a reloaded agenda shows the new day, or the day that the user has selected that morning', async ({
    page,
    visit,
  }) => {
    const day = (date: string) => page.getByRole('heading', { name: `${date} June 2026` });
    await visit(`${AGENDA}/list`, { as: CAST.maya });
    await expect(day('10')).toBeVisible();
    await page.getByRole('button', { name: 'Go to previous date' }).click();
    await expect(page).toHaveURL(/activeDate=1780959600000/);
    await page.clock.setSystemTime(MORNING);
    await page.reload();
    await expect(day('11')).toBeVisible();

    await expect(page).toHaveURL(/activeDate=1781132400000/);
    await page.getByRole('button', { name: 'Go to previous date' }).click();
    await expect(page).toHaveURL(/activeDate=1781046000000/);
    await page.reload();
    await expect(day('10')).toBeVisible();
  });

  test('My Event Schedule switches to the new day', async ({ page, visit, demo }) => {
    const tomorrow = sessionsOf(demo).find(({ start }) => start.startsWith('2026-06-11'));
    personById(demo, CAST.maya.id).personal_agenda = [203, tomorrow?.id ?? 0];
    await visit('/demo/user/personal-agenda', { as: CAST.maya });
    const rows = page.getByRole('main').getByRole('listitem');
    await expect(rows.filter({ hasText: 'Streets for people' })).toBeVisible();
    await suspendUntil(page, MORNING);
    await expect(rows.filter({ hasText: tomorrow?.title ?? '' })).toBeVisible();
    await expect(rows.filter({ hasText: 'Streets for people' })).toHaveCount(0);
  });

  test('going back from a session that was open overnight shows the new day', async ({ page, visit, demo }) => {
    const tomorrow = sessionsOf(demo).find(({ start }) => start.startsWith('2026-06-11'));
    personById(demo, CAST.maya.id).personal_agenda = [203, tomorrow?.id ?? 0];
    const rows = page.getByRole('main').getByRole('listitem');
    for (const path of [`${AGENDA}/list`, '/demo/user/personal-agenda']) {
      await page.clock.setSystemTime('2026-06-10T22:00:00+01:00');
      await visit(path, { as: CAST.maya });
      await rows.getByRole('button', { name: 'Streets for people' }).click();
      await expect(page).toHaveURL(/session/);
      await page.getByRole('heading', { name: 'Streets for people' }).waitFor();
      await suspendUntil(page, MORNING);
      await page.goBack();
      await expect(rows.filter({ hasText: tomorrow?.title ?? '' })).toBeVisible();
      await expect(rows.filter({ hasText: 'Streets for people' })).toHaveCount(0);
    }
  });

  test('a search result and its expanded speaker list show changed times and speakers', async ({
    page,
    visit,
    demo,
  }) => {
    await visit(`${AGENDA}/list`, { as: CAST.maya });
    await page.getByRole('button', { name: 'Search', exact: true }).click();
    await page.getByRole('searchbox').fill('mayors in conversation');
    const result = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Mayors in conversation' });
    const session = sessionsOf(demo).find(({ title }) => title === 'Mayors in conversation');
    const oldSpeaker = session?.speakers[0]?.last_name ?? '';
    const newSpeaker = 'Newcomer';
    await result.getByLabel('Speakers and documents').click();
    await expect(result).toContainText(oldSpeaker);

    Object.assign(session ?? {}, {
      end: demo.at(0, '16:35'),
      speakers: [{ ...session?.speakers[0], last_name: newSpeaker }],
    });
    await suspendUntil(page, '2026-06-10T11:00:00+01:00');
    await expect(result).toContainText('16:35');
    await expect(result).toContainText(newSpeaker);
  });
});
