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
/** The preloading script, the two main ones, the frame, the page's own and a few that load on first use. */
const SCRIPT_FILE_BUDGET = 18;

const read = (path: string) => readFileSync(join(PREVIEW_FOLDER, path));
const brotliKb = (path: string) => brotliCompressSync(read(path)).length / 1000;

/** Runs in the page: the result names the scripts that it had asked for when the first session was drawn. */
function watchScripts(): void {
  const asked: { name: string; startTime: number }[] = [];
  new PerformanceObserver((entries) => asked.push(...entries.getEntries())).observe({
    type: 'resource',
    buffered: true,
  });
  const drawn = new Promise<number>((resolve) => {
    const observer = new MutationObserver(() => {
      if (!document.querySelector('pv-agenda-card')) return;
      observer.disconnect();
      // A DOM event carries the real time, while the page's clock is the controlled one.
      resolve(new Event('drawn').timeStamp);
    });
    observer.observe(document, { subtree: true, childList: true });
  });
  // Leaves out the scripts of what goes on behind the pages. On a busy machine, these may load before a page is drawn.
  const isForPage = (path: string) =>
    !/^\/(later|shared|pieces|entrance)-/.test(path) || !!document.querySelector(`link[href="${path.slice(1)}"]`);
  const scriptsBeforeAgenda = async () => {
    const moment = await drawn;
    const paths = asked.filter(({ startTime }) => startTime < moment).map(({ name }) => new URL(name).pathname);
    return [...new Set(paths)].filter((path) => path.endsWith('.js') && isForPage(path));
  };
  Object.assign(window, { scriptsBeforeAgenda });
}

test.use(PHONE);

test('a first visit to the agenda keeps to its budgets of script, fonts and requests', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  // Keeps the realtime client away by its token, so that the sum does not depend on how fast the machine draws.
  const release = sandbox.traffic.hold('/get-ably-token/');

  await page.addInitScript(watchScripts);
  await visit(AGENDA, { firstTime: true });
  const scripts = await page.evaluate<string[]>('scriptsBeforeAgenda()');
  await expect(page.locator('pv-banner-ad img').first()).toBeAttached();
  // Counted before the event's channel is joined, since a phone that joins it late reads the settings once more.
  const requests = sandbox.traffic.requests('/api/').map(({ method, url }) => `${method} ${url}`);
  release();
  await waitForSubscribers(demo);

  expect(scripts.reduce((sum, path) => sum + brotliKb(path), 0)).toBeLessThanOrEqual(AGENDA_SCRIPT_BUDGET_KB);
  const fonts = [...new Set(sandbox.fileTraffic.requests('.woff2').map(({ url }) => url))];
  expect(fonts.reduce((sum, path) => sum + read(path).length / 1000, 0)).toBeLessThanOrEqual(AGENDA_FONT_BUDGET_KB);
  expect(scripts.length, scripts.join('\n')).toBeLessThanOrEqual(SCRIPT_FILE_BUDGET);
  expect(requests.length, requests.join('\n')).toBeLessThanOrEqual(REQUEST_BUDGET);
});

test('each module comes for the answers that the host page has asked for ahead', async ({ page, visit }) => {
  const segmentOf = ({ path }: { path: string }) => /^modules\/\d+\/([^/]+)/.exec(path)?.[1] ?? '';
  const modules = new Map(DEMO_PAGES.toReversed().map((demoPage) => [segmentOf(demoPage), demoPage]));
  const askedAhead = [...modules].filter(([segment]) => prefetcherFor(segment, '')).map(([, demoPage]) => demoPage);

  await visit('/demo/404', { as: CAST.maya });
  await checkEachPage(askedAhead, async (demoPage) => {
    await page.goto(demoPagePath(demoPage, 'demo'));
    await expectDemoPageLoaded(page, demoPage);
    expect(await page.evaluate<string[]>('[...prefetchedResponses.keys()]')).toEqual([]);
  });
});

test("the event's own address asks for its home page ahead of the app, and for nothing twice", async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const { home, agenda } = MODULE_IDS;
  // The organisers choose another home page between the second visit and the third.
  for (const id of [home, home, agenda, agenda]) {
    settingsOf(demo).homepage = { id };
    const earlier = sandbox.traffic.requests().length;
    const asked = () =>
      sandbox.traffic
        .requests()
        .slice(earlier)
        .map(({ url }) => url)
        .filter((url) => /\/demo\/(modules\/\d+\/.*)?$/.test(url));
    const release = sandbox.fileTraffic.hold(/app-.*js$/);
    const visited = visit('/demo');
    await expect.poll(asked).toContainEqual(expect.stringMatching(`/modules/${id}/(html|agenda)/$`));
    release();
    await visited;
    await expect(page.locator('pv-html h2, pv-agenda-card').first()).toBeVisible();
    expect(asked()).toEqual([...new Set(asked())]);
  }
});
