import { expect, test, type Page } from '@playwright/test';

/** Moves inside the loaded app, as the browser's Back and Forward do. */
export async function navigateInApp(page: Page, address: string, state?: object): Promise<void> {
  await page.evaluate(
    (entry) => {
      history.pushState(entry.state, '', entry.address);
      dispatchEvent(new PopStateEvent('popstate', { state: entry.state }));
      // The router takes the move up in a timer, and the controlled clock may run the next move's timer before it.
      return new Promise((taken) => setTimeout(taken));
    },
    { address, state },
  );
}

/**
 * The page that says that there is nothing at an address. The card over a page whose record may still come is another.
 */
export const notFoundPage = (page: Page) => page.locator('pv-error404:not([maystillcome])');

/** Opens a page of `demo` by way of an empty one, so that nothing of the last page can pass for it. */
export async function openViaEmptyPage(page: Page, path: string): Promise<void> {
  // Back leaves no page while a dialog is on show or still closing. So they are closed until none is left: one whose
  // code came late may open only now.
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

/** Waits for the home page, which takes the focus when it arrives. */
export async function waitForHomePage(page: Page): Promise<void> {
  await expect(page).toHaveURL(/\/modules\/1\/html$/);
  await expect(page.getByText('Let’s build cities worth living in')).toBeVisible();
}

/** A step after whose failure the journey goes on, so that one run names every row of a table that is at fault. */
export async function softStep(name: string, body: () => Promise<void>): Promise<void> {
  await test.step(name, body).catch((error: unknown) => {
    if (test.info().expectedStatus === 'skipped') throw error;
    expect.soft(String(error), name).toBe('');
  });
}
