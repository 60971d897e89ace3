import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { openCdpSession } from '../support/chromium-tools';
import { hideTabBriefly } from '../support/clock';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';

const AGENDA = '/demo/modules/2/agenda';

// None is set, so it is the machine's own, and can change under the app.
test.use({ timezoneId: '' });

const keynote = (page: Page) => page.locator('pv-agenda-card').filter({ hasText: 'Designing for the next flood' });

async function sleepUntilNepal(page: Page) {
  await page.clock.runFor(3000);
  const device = await openCdpSession(page);
  await device.send('Emulation.setTimezoneOverride', { timezoneId: 'Asia/Kathmandu' });
  await hideTabBriefly(page);
}

/** The clocks there are a quarter of an hour off most others. */
const expectTimesOfNepal = (page: Page) => expect(keynote(page)).toContainText(/:45 - \d\d:30/);

test('who lands with the app open sees the times of where they are', async ({ page, visit }) => {
  await visit(AGENDA, { as: CAST.maya });
  await expect(keynote(page)).toContainText('09:00 - 09:45');
  await sleepUntilNepal(page);
  await expectTimesOfNepal(page);
});

test('who lands within a call stays in it, and sees those times afterwards', async ({ page, visit }) => {
  await visit(`${AGENDA}/session/207`, { as: CAST.maya });
  await expect(page.getByTitle('Zoom session')).toBeVisible();
  await sleepUntilNepal(page);
  await page.getByRole('link', { name: 'Agenda', exact: true }).click();
  await button(page, 'Confirm').click();
  await expectTimesOfNepal(page);
});
