import { globSync, readFileSync } from 'node:fs';
import { CAST } from '@sandbox/platform/cast';
import { fastForwardUntil } from '../support/clock';
import { PLAIN_FOLDER } from '../support/global-setup';
import { expect, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { waitForServiceWorker } from '../support/service-worker';

test.use({ ...PHONE, serviceWorkers: 'allow' });

test('the unoptimised build starts although a script fails at first, opens pages, and opens offline', async ({
  page,
  context,
  visit,
  sandbox,
  demo,
  expectedErrors,
}) => {
  // Offline, the app logs an error about the missing configuration. The logged text is only the error's class name,
  // which the build has minified.
  expectedErrors.push(/^[\w$]+$/);
  // The service worker fetches some 500 files, one by one.
  test.slow();
  sandbox.deploy(PLAIN_FOLDER);
  const main = readFileSync(globSync(`${PLAIN_FOLDER}/main-*.js`).join(), 'utf8');
  const [, appScript = 'none'] = /import\("\.(.+?)"\)/.exec(main) ?? [];
  sandbox.fileTraffic.fail(appScript, { status: 503, times: 1 });

  await visit('/demo/modules/2/agenda/list', { as: CAST.maya });
  const session = page.locator('pv-agenda-card').first();
  await expect(session).toBeVisible();
  expect(sandbox.fileTraffic.requests(appScript).length).toBeGreaterThan(1);

  await waitForServiceWorker(page);
  await waitForSubscribers(demo, { person: CAST.maya });
  await session.click();
  await expect(page).toHaveURL(/\/session\/\d+/);
  await button(page, 'Navigation Menu').click();
  await page.getByRole('link', { name: 'Speakers' }).click();
  await expect(page.getByText('Mateo Álvarez')).toBeVisible();

  await context.setOffline(true);
  await page.reload();
  await expect(page.getByRole('heading', { name: 'You are currently offline' })).toBeVisible();
  await context.setOffline(false);
  await fastForwardUntil(page, (expectNow) => expectNow(page.getByText('Mateo Álvarez')).toBeVisible());
});
