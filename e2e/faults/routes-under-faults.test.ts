import type { Page, Request } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import {
  EXPERIMENTAL_MODE_ON,
  expectDemoPageLoaded,
  expectNoHorizontalScroll,
  openDemoPage,
  expectedContentOf,
  spinners,
  unlinkLivePoll,
  checkEachPage,
} from '../support/demo-page-steps';
import { demoPagePath, ATTENDEE_PAGES, VISITOR_ONLY_PAGES, type DemoPage } from '../support/demo-pages';
import { expect, NARROWEST_VIEWPORT, test } from '../support/journey';
import { button } from '../support/locators';
import { tryAgain } from '../support/try-again';

const FAILURE = /Something (went|has gone) wrong/;

function watchRequests(page: Page): Set<Request> {
  const pendingRequests = new Set<Request>();
  page.on('request', (request) => request.url().includes('/api/') && pendingRequests.add(request));
  page.on('requestfinished', (request) => pendingRequests.delete(request));
  page.on('requestfailed', (request) => pendingRequests.delete(request));
  return pendingRequests;
}

test.use({ viewport: NARROWEST_VIEWPORT });

for (const [who, as, pages] of [
  ['an attendee', CAST.maya, ATTENDEE_PAGES],
  ['a visitor', undefined, VISITOR_ONLY_PAGES],
] as const) {
  test(`every page for ${who} shows an error or its data if the server or network fails, and recovers`, async ({
    page,
    context,
    visit,
    sandbox,
    demo,
  }) => {
    const pendingRequests = watchRequests(page);
    const main = page.getByRole('main');

    /** Expects the page to show an error, or the data that it had already loaded. */
    async function expectErrorOrData(demoPage: DemoPage): Promise<void> {
      await openDemoPage(page, 'demo', demoPage);
      const failure = main.getByText(demoPage.showsOnFailure ?? FAILURE);
      await expect(failure.or(expectedContentOf(page, demoPage)).first()).toBeVisible();
      await expect.poll(() => pendingRequests.size).toBe(0);
      await expect(spinners(page)).toHaveCount(0);
      await expectNoHorizontalScroll(page);
    }

    unlinkLivePoll(demo);
    await visit('/demo', { as, storage: EXPERIMENTAL_MODE_ON });
    await expect(button(page, 'See what’s on today')).toBeVisible();

    let endFault = sandbox.traffic.fail('');
    await test.step('the server fails, and "Try again" reloads the page', () =>
      checkEachPage(pages, async (demoPage) => {
        await expectErrorOrData(demoPage);
        // Skip pages that show no error with "Try again", or that redirect after a failure, as a video's page does.
        const [path] = demoPagePath(demoPage, 'demo').split('?');
        const errorHeading = main.getByRole('heading', { name: 'Something went wrong' }).first();
        if (new URL(page.url()).pathname !== path || !(await errorHeading.isVisible())) return;
        endFault();
        await tryAgain(main);
        await expectDemoPageLoaded(page, demoPage);
        endFault = sandbox.traffic.fail('');
      }));
    endFault();

    await context.setOffline(true);
    await test.step('the device is offline', () => checkEachPage(pages, expectErrorOrData));
    await context.setOffline(false);

    await test.step('server and network work again', () =>
      checkEachPage(pages, async (demoPage) => {
        await openDemoPage(page, 'demo', demoPage);
        await expectDemoPageLoaded(page, demoPage);
      }));
  });
}

// The tests above load each page's code before the network fails. So only this test covers code that fails to load.
test('a page whose code fails to load shows an error, and opens on the next tap', async ({
  page,
  visit,
  expectedErrors,
}) => {
  expectedErrors.push(/The script .* failed to load/);
  await visit('/demo');
  const documents = page.getByRole('main').getByRole('button', { name: 'Take it with you' });
  await expect(documents).toBeVisible();

  const isDocumentsCode = (code: string) => code.includes('DOCUMENTS_NO_RESULTS');
  await page.route('**/chunk-*.js', async (route) => {
    const response = await route.fetch();
    await (isDocumentsCode(await response.text()) ? route.abort() : route.fulfill({ response }));
  });
  await documents.click();
  await expect(page.locator('pv-notification.warn')).toBeVisible();

  await page.unrouteAll({ behavior: 'wait' });
  await documents.click();
  await expect(page.getByText('Delegate guide')).toBeVisible();
});
