import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { brotliCompressSync } from 'node:zlib';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { settingsOf } from '@sandbox/platform/settings';
import { prefetcherFor } from '@shell/routes/first-requests';
import { AGENDA_FONT_BUDGET_KB, AGENDA_SCRIPT_BUDGET_KB } from '../../scripts/lib/download-size';
import { expectDemoPageLoaded, checkEachPage } from '../support/demo-page-steps';
import { demoPagePath, DEMO_PAGES } from '../support/demo-pages';
import { PREVIEW_FOLDER } from '../support/global-setup';
import { expect, PHONE, test, waitForSubscribers } from '../support/journey';

const AGENDA = '/demo/modules/2/agenda/list';
const REQUEST_BUDGET = 9;
/** Enough for the preload script, `main`, `app`, the layout, the page's scripts and a few that load on first use. */
const SCRIPT_FILE_BUDGET = 18;

const read = (path: string) => readFileSync(join(PREVIEW_FOLDER, path));
const brotliKb = (path: string) => brotliCompressSync(read(path)).length / 1000;

/** Runs in the page: adds `scriptsBeforeAgenda()`, which returns the scripts requested before a session is rendered. */
function watchScripts(): void {
  const resources: { name: string; startTime: number }[] = [];
  new PerformanceObserver((entries) => resources.push(...entries.getEntries())).observe({
    type: 'resource',
    buffered: true,
  });
  const drawn = new Promise<number>((resolve) => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector('pv-agenda-card')) return;
      observer.disconnect();
      // Use a DOM event's `timeStamp`, because it is a real time, like the resource entries' `startTime`. The page's
      // other clocks are controlled by the test.
      resolve(new Event('drawn').timeStamp);
    });
    observer.observe(document, { subtree: true, childList: true });
  });
  // Leaves out the scripts of the deferred code, which may load before the first page is rendered if the machine is
  // busy.
  const isForPage = (path: string) =>
    !/^\/(later|shared|pieces|entrance)-/.test(path) || !!document.querySelector(`link[href="${path.slice(1)}"]`);
  const scriptsBeforeAgenda = async () => {
    const drawnAt = await drawn;
    const paths = resources.filter(({ startTime }) => startTime < drawnAt).map(({ name }) => new URL(name).pathname);
    return [...new Set(paths)].filter((path) => path.endsWith('.js') && isForPage(path));
  };
  Object.assign(window, { scriptsBeforeAgenda });
}

test.use(PHONE);

test('a first visit to the agenda stays within its budgets for scripts, fonts and requests', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  // Hold the response with the realtime token, so that the realtime client's code loads only after the scripts are
  // counted. Otherwise, the total size would depend on the machine's speed.
  const release = sandbox.traffic.hold('/get-ably-token/');

  await page.addInitScript(watchScripts);
  await visit(AGENDA, { firstTime: true });
  const scripts = await page.evaluate<string[]>('scriptsBeforeAgenda()');
  await expect(page.locator('pv-banner-ad img').first()).toBeAttached();
  // Count before the client joins the event's channel, because a client that joins late refetches the settings.
  const requests = sandbox.traffic.requests('/api/').map(({ method, url }) => `${method} ${url}`);
  release();
  await waitForSubscribers(demo);

  expect(scripts.reduce((sum, path) => sum + brotliKb(path), 0)).toBeLessThanOrEqual(AGENDA_SCRIPT_BUDGET_KB);
  const fonts = [...new Set(sandbox.fileTraffic.requests('.woff2').map(({ url }) => url))];
  expect(fonts.reduce((sum, path) => sum + read(path).length / 1000, 0)).toBeLessThanOrEqual(AGENDA_FONT_BUDGET_KB);
  expect(scripts.length, scripts.join('\n')).toBeLessThanOrEqual(SCRIPT_FILE_BUDGET);
  expect(requests.length, requests.join('\n')).toBeLessThanOrEqual(REQUEST_BUDGET);
});

test('each module’s page uses all responses that were prefetched for it', async ({ page, visit }) => {
  const segmentOf = ({ path }: { path: string }) => /^modules\/\d+\/([^/]+)/.exec(path)?.[1] ?? '';
  const modules = new Map(DEMO_PAGES.toReversed().map((demoPage) => [segmentOf(demoPage), demoPage]));
  const prefetched = [...modules].filter(([segment]) => prefetcherFor(segment, '')).map(([, demoPage]) => demoPage);

  await visit('/demo/404', { as: CAST.maya });
  await checkEachPage(prefetched, async (demoPage) => {
    await page.goto(demoPagePath(demoPage, 'demo'));
    await expectDemoPageLoaded(page, demoPage);
    expect(await page.evaluate<string[]>('[...prefetchedResponses.keys()]')).toEqual([]);
  });
});

test("a visit to the event's own URL prefetches the home page, and sends no request twice", async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const { home, agenda } = MODULE_IDS;
  // The organiser selects another home page after the second visit.
  for (const id of [home, home, agenda, agenda]) {
    settingsOf(demo).homepage = { id };
    const earlierCount = sandbox.traffic.requests().length;
    const requestedUrls = () =>
      sandbox.traffic
        .requests()
        .slice(earlierCount)
        .map(({ url }) => url)
        .filter((url) => /\/demo\/(modules\/\d+\/.*)?$/.test(url));
    const release = sandbox.fileTraffic.hold(/app-.*js$/);
    const visited = visit('/demo');
    await expect.poll(requestedUrls).toContainEqual(expect.stringMatching(`/modules/${id}/(html|agenda)/$`));
    release();
    await visited;
    await expect(page.locator('pv-html h2, pv-agenda-card').first()).toBeVisible();
    expect(requestedUrls()).toEqual([...new Set(requestedUrls())]);
  }
});
