import { expect, test, type Page } from '@playwright/test';

/** Opens another page of the loaded app without a reload, as the browser's Back and Forward buttons do. */
export async function navigateInApp(page: Page, url: string, state?: object): Promise<void> {
  await page.evaluate(
    (entry) => {
      history.pushState(entry.state, '', entry.url);
      dispatchEvent(new PopStateEvent('popstate', { state: entry.state }));
      // The router navigates in a timer. Wait for this timer, because the controlled clock could run the next
      // navigation first.
      return new Promise((resolve) => setTimeout(resolve));
    },
    { url, state },
  );
}

/** Finds the not-found page, but not the similar card with "Try again", which appears if data failed to load. */
export const notFoundPage = (page: Page) => page.locator('pv-error404:not([canretry])');

/**
 * Opens an empty page, and then a page of `demo`, so that no check mistakes the previous page's content for the new
 * page's.
 */
export async function openViaEmptyPage(page: Page, path: string): Promise<void> {
  // Close all dialogs first. `navigateInApp` triggers the same event as the browser's Back button, and the app then
  // doesn't change the page while a dialog is open or closing. Repeat this, because another dialog may open as soon as
  // its code has loaded.
  const overlays = page.locator('ion-alert, ion-modal, ion-popover');
  await expect(async () => {
    await overlays.evaluateAll((all: (Element & { dismiss?(): void })[]) =>
      all.forEach((overlay) => overlay.dismiss?.()),
    );
    await expect(overlays).toHaveCount(0, { timeout: 1000 });
  }).toPass({ timeout: 15_000 });
  await navigateInApp(page, '/demo/between-pages');
  await expect(notFoundPage(page)).toBeVisible();
  await navigateInApp(page, `/demo/${path}`);
}

/** Waits until the home page has opened. Before that, it could still take the focus from another element. */
export async function waitForHomePage(page: Page): Promise<void> {
  await expect(page).toHaveURL(/\/modules\/1\/html$/);
  await expect(page.getByText('Let’s build cities worth living in')).toBeVisible();
}

/** Runs a step. If it fails, the test continues, so that one run reports all failing steps. */
export async function softStep(name: string, body: () => Promise<void>): Promise<void> {
  await test.step(name, body).catch((error: unknown) => {
    if (test.info().expectedStatus === 'skipped') throw error;
    expect.soft(String(error), name).toBe('');
  });
}
