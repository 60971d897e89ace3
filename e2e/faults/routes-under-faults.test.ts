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
  const unanswered = new Set<Request>();
  page.on('request', (request) => request.url().includes('/api/') && unanswered.add(request));
  page.on('requestfinished', (request) => unanswered.delete(request));
  page.on('requestfailed', (request) => unanswered.delete(request));
  return unanswered;
}

test.use({ viewport: NARROWEST_VIEWPORT });

for (const [who, as, pages] of [
  ['an attendee', CAST.maya, ATTENDEE_PAGES],
  ['a visitor', undefined, VISITOR_ONLY_PAGES],
] as const) {
  test(`every page for ${who} survives a failing server and a lost network`, async ({
    page,
    context,
    visit,
    sandbox,
    demo,
  }) => {
    const unanswered = watchRequests(page);
    const main = page.getByRole('main');

    /** The page says that it failed, or shows what it had already. */
    async function expectToCope(demoPage: DemoPage): Promise<void> {
      await openDemoPage(page, 'demo', demoPage);
      const failure = main.getByText(demoPage.showsOnFailure ?? FAILURE);
      await expect(failure.or(expectedContentOf(page, demoPage)).first()).toBeVisible();
      await expect.poll(() => unanswered.size).toBe(0);
      await expect(spinners(page)).toHaveCount(0);
      await expectNoHorizontalScroll(page);
    }

    unlinkLivePoll(demo);
    await visit('/demo', { as, storage: EXPERIMENTAL_MODE_ON });
    await expect(button(page, 'See what’s on today')).toBeVisible();

    let endFault = sandbox.traffic.fail('');
    await test.step('the server fails, and the page recovers where it stands', () =>
      checkEachPage(pages, async (demoPage) => {
        await expectToCope(demoPage);
        // A page may also send the user away, as one of a video does.
        const [path] = demoPagePath(demoPage, 'demo').split('?');
        const failed = main.getByRole('heading', { name: 'Something went wrong' }).first();
        if (new URL(page.url()).pathname !== path || !(await failed.isVisible())) return;
        endFault();
        await tryAgain(main);
        await expectDemoPageLoaded(page, demoPage);
        endFault = sandbox.traffic.fail('');
      }));
    endFault();

    await context.setOffline(true);
    await test.step('the network is gone', () => checkEachPage(pages, expectToCope));
    await context.setOffline(false);

    await test.step('all is well again', () =>
      checkEachPage(pages, async (demoPage) => {
        await openDemoPage(page, 'demo', demoPage);
        await expectDemoPageLoaded(page, demoPage);
      }));
  });
}

// The walks above cannot show this, as they have loaded every page's code before the network goes.
test('a page whose code does not arrive says so, and opens at the next try', async ({
  page,
  visit,
  expectedErrors,
}) => {
  expectedErrors.push(/cannot be had/);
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
