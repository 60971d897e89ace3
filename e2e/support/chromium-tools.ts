import { test, type CDPSession, type Page } from '@playwright/test';

/** Skips the rest of the test in browsers other than Chromium, because Playwright has the tool only for Chromium. */
function skipUnlessChromium(page: Page, tool: string): void {
  const name = page.context().browser()?.browserType().name();
  test.skip(name !== 'chromium', `Only Chromium has ${tool}.`);
}

export function openCdpSession(page: Page): Promise<CDPSession> {
  skipUnlessChromium(page, 'these developer tools');
  return page.context().newCDPSession(page);
}

export function allowClipboard(page: Page): Promise<void> {
  skipUnlessChromium(page, 'a permission for the clipboard');
  return page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
}
