import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { openCdpSession } from '../support/chromium-tools';
import { hideTabBriefly } from '../support/clock';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';

const AGENDA = '/demo/modules/2/agenda';

// Set no fixed time zone. The browser then uses the machine's time zone, which a test can change while the app is open.
test.use({ timezoneId: '' });

const keynote = (page: Page) => page.locator('pv-agenda-card').filter({ hasText: 'Designing for the next flood' });

async function travelToNepal(page: Page) {
  await page.clock.runFor(3000);
  const device = await openCdpSession(page);
  await device.send('Emulation.setTimezoneOverride', { timezoneId: 'Asia/Kathmandu' });
  await hideTabBriefly(page);
}

/** Nepal is 5:45 hours ahead of UTC, so a session that starts on the hour starts at a quarter to the hour there. */
const expectTimesOfNepal = (page: Page) => expect(keynote(page)).toContainText(/:45 - \d\d:30/);

test('after a change of the time zone, the open agenda shows the local times', async ({ page, visit }) => {
  await visit(AGENDA, { as: CAST.maya });
  await expect(keynote(page)).toContainText('09:00 - 09:45');
  await travelToNepal(page);
  await expectTimesOfNepal(page);
});

test('a change of the time zone doesn’t end an open call, and the agenda then shows the local times', async ({
  page,
  visit,
}) => {
  await visit(`${AGENDA}/session/207`, { as: CAST.maya });
  await expect(page.getByTitle('Zoom session')).toBeVisible();
  await travelToNepal(page);
  await page.getByRole('link', { name: 'Agenda', exact: true }).click();
  await button(page, 'Confirm').click();
  await expectTimesOfNepal(page);
});
