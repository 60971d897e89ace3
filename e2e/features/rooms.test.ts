import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { expect, expectAccessible, test } from '../support/journey';

const ROOMS = `/demo/modules/${MODULE_IDS.rooms}`;

test('a networking room can be searched by name, and opens with an invitation', async ({ page, visit }) => {
  await visit(ROOMS, { as: CAST.maya });
  const rooms = page.getByRole('main').getByRole('listitem');
  await expect(rooms).toContainText(['Whole event', '10 June @ 12:30 PM - 10 June @ 01:30 PM', 'Starts at 11 June']);
  await expectAccessible(page);

  await page.getByRole('searchbox').fill('MOBIL');
  await expect(rooms).toHaveCount(1);
  const [room] = await Promise.all([page.context().waitForEvent('page'), rooms.click()]);
  await expect(room.getByText('You have joined the room.')).toBeVisible();
});

test('the list of networking rooms shows an error if it fails to load', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail('/rondelo/rooms/');
  await visit(ROOMS);
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
});
