import { meetingsOf } from '@sandbox/features/meetings/records';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { expect, expectAccessible, PHONE, test } from '../support/journey';

const PAGE = '/demo/user/personal-agenda';
const NOTHING = 'You currently have no meetings or favourited sessions for this date';

// Keeps only one meeting: today's at 14:00.
test.beforeEach(({ demo }) => {
  meetingsOf(demo).splice(1);
});

test('the day’s sessions and meetings are visible in a list, next to a calendar', async ({ page, visit, demo }) => {
  personById(demo, CAST.maya.id).personal_agenda = [203, 208];
  await visit(PAGE, { as: CAST.maya });
  const list = page.getByRole('main').getByRole('listitem');
  await expect(list).toHaveText([
    /On Now.*Streets for people/,
    /Lunch/,
    /Cargo bike pilot.*Tap to go to your meetings/,
  ]);
  await expect(page.locator('pv-calendar-card')).toHaveText([
    /Streets for people/,
    /Lunch.*Expo Floor, Roof Terrace/,
    /Cargo bike pilot \(Meeting\)/,
  ]);
  await expect(page.getByText('Clash')).toHaveCount(0);

  await list.first().getByLabel('Speakers and documents').click();
  await expect(list.first()).toContainText('State of the Cities');
  await expectAccessible(page);

  await list.getByRole('button', { name: 'Streets for people' }).click();
  await expect(page).toHaveURL('/demo/modules/2/agenda/session/203');
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('today’s list opens at the current session, also after the user has opened another day', async ({
    page,
    visit,
  }) => {
    const past = page.getByRole('listitem').filter({ hasText: 'Designing for the next flood' });
    const onNow = page.getByRole('listitem').filter({ hasText: 'Streets for people' });
    await visit(PAGE, { as: CAST.maya });
    await expect(onNow).toBeInViewport();
    await expect(past).not.toBeInViewport({ ratio: 0.1 });

    await page.getByRole('button', { name: 'Thu 11 Jun' }).tap();
    await expect(page.getByText('What we take home')).toBeVisible();
    await page.getByRole('button', { name: 'Wed 10 Jun' }).tap();
    await expect(onNow).toBeInViewport();
    await expect(past).not.toBeInViewport({ ratio: 0.1 });
  });

  test('the date picker changes the day, and a day that fails to load shows an error, not an empty list', async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit(`${PAGE}?activeDate=2026-06-11`, { as: CAST.maya });
    await page.getByRole('button', { name: 'View Calendar' }).click();
    await expect(page.locator('pv-calendar-card')).toHaveText([/What we take home/]);
    await expectAccessible(page);

    await page.getByRole('button', { name: 'Fri 12 Jun' }).click();
    await expect(page.getByText(NOTHING)).toBeVisible();

    sandbox.traffic.fail('/scheduled-items/?', { times: 1 });
    await page.getByRole('button', { name: 'Wed 10 Jun' }).click();
    await expect(page.getByRole('main').getByRole('heading', { name: /wrong|error/i })).toBeVisible();
    await expect(page.getByText(NOTHING)).toHaveCount(0);

    // While the next day loads, the page shows neither the error nor the previous day.
    const release = sandbox.traffic.hold('/scheduled-items/?');
    await page.getByRole('button', { name: 'Thu 11 Jun' }).click();
    await expect(page.getByRole('button', { name: 'Try again' })).toHaveCount(0);
    release();
    await expect(page.getByText('What we take home')).toBeVisible();
    const releaseLast = sandbox.traffic.hold('/scheduled-items/?');
    await page.getByRole('button', { name: 'Wed 10 Jun' }).click();
    await expect(page.getByText('What we take home')).toHaveCount(0);
    // A user who returns to the previous day sees it immediately, before the response.
    await page.getByRole('button', { name: 'Thu 11 Jun' }).click();
    await expect(page.getByText('What we take home')).toBeVisible();
    await page.getByRole('button', { name: 'Wed 10 Jun' }).click();
    releaseLast();
    await expect(page.getByText('Clash').first()).toBeVisible();
  });
});
