import { test as base, expect, type BrowserContext, type Page } from '@playwright/test';
import type { CastMember } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { personById } from '@sandbox/platform/people';
import { startSandbox, type Sandbox } from '@sandbox/server';
import { expectAccessible, watchForProblems } from './automatic-checks';
import { controlClock } from './clock';
import { PREVIEW_FOLDER } from './global-setup';
import { returningVisitorStorage } from './returning-visitor';

export { expect, expectAccessible };

export const PHONE = { viewport: { width: 390, height: 844 }, hasTouch: true };
export const NARROWEST_VIEWPORT = { width: 320, height: 568 };

interface Visit {
  /** Logs this person in to the event in the URL. */
  as?: Pick<CastMember, 'id'>;
  /** Entries to write to the local storage before the page opens. The values are stored unchanged. */
  storage?: Record<string, string>;
  /** Set to show the cookie banner and the global banner. By default, the visitor has already dismissed them. */
  firstTime?: boolean;
}

interface Fixtures {
  /** The time at which the clocks of the browser and the sandbox start. */
  now: string;
  sandbox: Sandbox;
  demo: SandboxEvent;
  /** Push a pattern for each console error that the test causes on purpose. */
  expectedErrors: RegExp[];
  watch: (context: BrowserContext) => Promise<void>;
  visit: (path: string, options?: Visit) => Promise<void>;
  /** Opens the app on another device, and returns its page. */
  visitInSecondBrowser: (path: string, options?: Visit) => Promise<Page>;
}

async function open(page: Page, sandbox: Sandbox, path: string, { as, storage, firstTime }: Visit = {}): Promise<void> {
  const [, appName = ''] = path.split(/[/?]/);
  const records = { ...(firstTime || !sandbox.findEvent(appName) ? {} : returningVisitorStorage(appName)), ...storage };
  if (as) {
    const event = sandbox.event(appName);
    records[`${event.name}-auth-info`] = JSON.stringify(sandbox.logins.start(event, personById(event, as.id)));
  }
  if (Object.keys(records).length > 0) {
    // Write the entries only once, from another document. An init script would write them again on each reload, and
    // overwrite what the app has changed.
    await page.goto('/assets/icons/app-icon.svg');
    await page.evaluate(
      ({ entries, path }) => {
        entries.forEach(([key, value]) => localStorage.setItem(key, value));
        location.replace(path);
      },
      { entries: Object.entries(records), path },
    );
    await page.waitForURL((url) => !url.pathname.endsWith('.svg'));
    return;
  }
  await page.goto(path);
}

/**
 * Waits until one browser, or the given number of `browsers`, has joined the event's realtime channel. With `person`,
 * waits for this person's private channel instead. Messages sent before that don't arrive.
 */
export async function waitForSubscribers(
  event: SandboxEvent,
  options: { person?: { id: number }; browsers?: number } = {},
) {
  const channel = options.person ? event.privateChannel(options.person) : event.name;
  await expect
    .poll(() => event.platform.realtime.subscriberCount(channel))
    .toBeGreaterThanOrEqual(options.browsers ?? 1);
}

export const test = base.extend<Fixtures>({
  now: ['2026-06-10T10:15:00+01:00', { option: true }],

  sandbox: async ({ now, timezoneId }, use) => {
    const sandbox = await startSandbox({
      port: 0,
      app: { folder: PREVIEW_FOLDER },
      hasSeparateApiOrigin: true,
      now,
      zone: timezoneId || 'system',
      quiet: true,
    });
    await use(sandbox);
    await sandbox.stop();
    expect([...new Set(sandbox.traffic.defects)], 'defects of the sandbox').toEqual([]);
  },
  baseURL: ({ sandbox }, use) => use(sandbox.origin),
  demo: ({ sandbox }, use) => use(sandbox.event('demo')),

  expectedErrors: ({ sandbox: _ }, use) => use([]),
  watch: async ({ sandbox, expectedErrors }, use) => {
    const problems: string[] = [];
    await use(async (context) => {
      await watchForProblems(context, problems);
      await controlClock(context, sandbox.now().toMillis());
    });
    const unexpected = problems.filter((problem) => !expectedErrors.some((pattern) => pattern.test(problem)));
    expect([...new Set(unexpected)], 'problems in the browser').toEqual([]);
  },

  page: async ({ context, watch }, use, testInfo) => {
    await watch(context);
    const page = await context.newPage();
    await use(page);
    if (testInfo.status === 'passed') await checkLastScreen(page);
  },
  visit: ({ page, sandbox }, use) => use((path, options) => open(page, sandbox, path, options)),
  visitInSecondBrowser: async ({ browser, sandbox, watch }, use, testInfo) => {
    const pages: Page[] = [];
    await use(async (path, options) => {
      const context = await browser.newContext();
      await watch(context);
      const page = await context.newPage();
      pages.push(page);
      await open(page, sandbox, path, options);
      return page;
    });
    try {
      if (testInfo.status === 'passed') for (const page of pages) await checkLastScreen(page);
    } finally {
      for (const page of pages) await page.context().close();
    }
  },
});

async function checkLastScreen(page: Page): Promise<void> {
  if (page.isClosed() || !page.url().startsWith('http')) return;
  await page.clock.resume();
  await expectAccessible(page);
}
