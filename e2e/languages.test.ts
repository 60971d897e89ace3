import german from '@assets/i18n/de.json' with { type: 'json' };
import { CAST } from '@sandbox/platform/cast';
import { expect, test } from './support/journey';

test.use({ serviceWorkers: 'allow' });

test('a language is fetched once it is chosen, and no other with it', async ({ page, context, visit }) => {
  const fetched = new Set<string>();
  context.on('request', (request) => {
    const language = /\/i18n\/(.+)\.json/.exec(request.url())?.[1];
    if (language && language !== 'en') fetched.add(language);
  });
  await visit('/demo/modules/2/agenda', { as: CAST.maya });
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.getByRole('button', { name: 'Profile', exact: true }).click();
  await page.getByRole('button', { name: 'Change Language' }).click();
  expect([...fetched]).toEqual([]);

  await page.getByRole('radio', { name: 'Deutsch' }).click();
  await page.getByRole('button', { name: 'Select', exact: true }).click();

  await expect(page.getByRole('button', { name: german.AGENDA_DOWNLOAD_FULL })).toBeVisible();
  await expect(page.locator('html')).toHaveAttribute('lang', 'de');
  expect([...fetched]).toEqual(['de']);
});
