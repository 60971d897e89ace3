import type { Page } from '@playwright/test';
import { presetLogin, medians, withPhone, withSandbox, type Suite } from './measure';

interface Visit {
  path: string;
  content: string;
  steps: Record<string, (page: Page) => Promise<void>>;
}

const type = async (page: Page, field: string, text: string) => {
  await page.locator(field).first().click();
  await page.keyboard.type(text, { delay: 120 });
};

const VISITS: Record<string, Visit> = {
  People: {
    path: 'modules/4/people',
    content: 'pv-people-list li',
    steps: {
      search: (page) => type(page, 'main input[type=search]', 'mar'),
      'open a person': (page) => page.locator('pv-people-list li').first().click(),
    },
  },
  Feed: {
    path: 'modules/6/feed',
    content: 'pv-activity-feed-post',
    steps: {
      like: (page) => page.locator('[aria-label$="ike this post"]').first().click(),
      'type a comment': (page) => type(page, 'pv-activity-feed-new-comment textarea', 'Yes'),
      'send it': (page) => page.locator('[aria-label="Send comment"]').first().click(),
      'open a post': (page) => page.locator('[aria-label="Comment on this post"]').first().click(),
    },
  },
  Chat: {
    path: 'chat/100',
    content: '[role=log] p',
    steps: {
      'type a message': (page) => type(page, 'pv-chat-composer textarea', 'Yes'),
      'send it': (page) => page.keyboard.press('Enter'),
    },
  },
};

/** Returns the longest time from a tap or key press in this step to the next paint, from the browser's event timing. */
async function longestEventDuration(page: Page, step: (page: Page) => Promise<void>): Promise<number> {
  const watch = await page.evaluateHandle(() => {
    const durations: number[] = [];
    const options = { type: 'event', durationThreshold: 16 };
    new PerformanceObserver((list) => {
      const events = list.getEntries().filter((event) => 'interactionId' in event && event.interactionId);
      durations.push(...events.map(({ duration }) => duration));
    }).observe(options);
    return durations;
  });
  await step(page);
  // Waits for the browser's report, and for the work that the step has caused.
  await page.waitForTimeout(900);
  return watch.evaluate((durations) => Math.max(16, ...durations));
}

/** Measures taps and keys in the sandbox's event `large`. To time only the app, the network isn't throttled. */
export const interactions: Suite = (browser) =>
  withSandbox(async (sandbox) => {
    const times = await medians(() =>
      withPhone(browser, { onHallWifi: false }, async (page) => {
        const readings: Record<string, number> = {};
        await presetLogin(page, sandbox, 'large');
        for (const [name, { path, content, steps }] of Object.entries(VISITS)) {
          await page.goto(`${sandbox.origin}/large/${path}`);
          await page.locator(content).first().waitFor();
          await page.waitForLoadState('networkidle');
          for (const [action, step] of Object.entries(steps))
            readings[`${name}: ${action}`] = await longestEventDuration(page, step);
        }
        return readings;
      }),
    );
    return Object.entries(times).map(([name, value]) => ({ name, value, unit: 'ms', limit: 200 }));
  });
