import { expect, type Page } from '@playwright/test';

interface FullHall {
  /** Makes the change of one person in the audience, and publishes it. */
  each: (index: number) => void;
  /** Waits until the page shows the state after the last change. */
  untilLatest: () => Promise<void>;
  /** How many times the page has loaded its data so far. */
  loads: () => number;
}

/** Sends 500 messages in about five seconds to a page that has loaded, and counts the reloads that they cause. */
export async function expectTwoReloadsASecondAtMost(page: Page, { each, untilLatest, loads }: FullHall): Promise<void> {
  // The page paces itself by its controlled clock, which trails this process's clock until it is read.
  const pageSeconds = () => page.evaluate(() => performance.now() / 1000);
  const [loadsBefore, began] = [loads(), await pageSeconds()];
  for (let index = 0; index < 500; index++) {
    each(index);
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  await untilLatest();
  const reloads = loads() - loadsBefore;
  const seconds = (await pageSeconds()) - began;
  // The first reload comes at once.
  expect(reloads, `reloads in ${seconds} s`).toBeLessThanOrEqual(1 + 2 * seconds);
}
