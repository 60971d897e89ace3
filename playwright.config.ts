import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/lib/chromium';

const browserName =
  (['webkit', 'firefox'] as const).find((name) => name === process.env['JOURNEY_BROWSER']) ?? 'chromium';

export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.test.ts',
  globalSetup: './e2e/support/global-setup.ts',
  fullyParallel: true,
  forbidOnly: true,
  retries: 0,
  workers: Number(process.env['WORKERS'] ?? Math.ceil(availableParallelism() * 0.7)),
  timeout: 90_000,
  expect: { timeout: 15_000 },
  reporter: 'list',
  use: {
    browserName,
    viewport: { width: 1440, height: 900 },
    locale: 'en-GB',
    timezoneId: 'Europe/London',
    reducedMotion: 'reduce',
    serviceWorkers: 'block',
    actionTimeout: 15_000,
    screenshot: 'only-on-failure',
    // Blocks requests to other machines. Intercepting all requests would do the same, but it disables the browser's
    // cache and its cross-origin checks.
    launchOptions:
      browserName === 'chromium'
        ? {
            executablePath: findChromium(),
            args: [
              // A journey's pages exist for seconds. To optimise their code would cost more CPU time than it saves.
              '--js-flags=--no-sparkplug --no-maglev --no-turbofan',
              '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost, EXCLUDE *.localhost, EXCLUDE 127.0.0.1',
            ],
          }
        : { proxy: { server: 'socks5://127.0.0.1:9', bypass: 'localhost,*.localhost,127.0.0.1' } },
  },
});
