import { documentsOf } from '@sandbox/features/documents/records';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, test } from '../support/journey';

test('documents can be searched by name, and open with a download token', async ({ page, visit, demo, sandbox }) => {
  const [missing, broken] = documentsOf(demo);
  Object.assign(missing ?? {}, { icon_toggle: 'img', thumbnail: null });
  Object.assign(broken ?? {}, { icon_toggle: 'img', thumbnail: `${sandbox.apiOrigin}/pictures/lost.svg` });
  await visit('/demo/modules/13/document', { as: CAST.maya });
  const rows = page.getByRole('main').getByRole('listitem');
  await expect(rows).toHaveCount(8);
  for (const index of [0, 1]) await expect(rows.nth(index)).toContainText('insert_drive_file');
  await expectAccessible(page);

  await page.getByRole('searchbox').fill('harpsichord');
  await expect(page.getByText('No results')).toBeVisible();
  await page.getByRole('searchbox').fill(' ANNUAL ');
  await expect(rows).toHaveCount(1);

  await rows.click();
  await expect
    .poll(() => sandbox.traffic.requests('/documents/2/download/')[0])
    .toMatchObject({ url: expect.stringContaining('?token='), status: 200 });
});
