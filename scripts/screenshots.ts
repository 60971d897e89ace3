// Takes the README's screenshots from the optimised build. With `--no-build`, uses the existing build.
import { chromium } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { startSandbox } from '@sandbox/server';
import { presetLogin } from '../bench/measure';
import { buildPreview } from './lib/builds';
import { ensureChromium } from './lib/chromium';

const NOW = '2026-06-10T10:15:00+01:00';
const ZONE = 'Europe/London';
const PHONE = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 1.5 };
const DESKTOP = { viewport: { width: 1440, height: 900 } };

const SCREENSHOTS = [
  ['session', DESKTOP, `modules/${MODULE_IDS.agenda}/agenda/session/203`],
  ['agenda', PHONE, `modules/${MODULE_IDS.agenda}/agenda`],
  ['feed', PHONE, `modules/${MODULE_IDS.feed}/feed`],
  ['person', PHONE, `people/${CAST.tom.id}`],
  ['meetings', PHONE, 'user/meetings'],
] as const;

if (!process.argv.includes('--no-build')) await buildPreview();
const sandbox = await startSandbox({ port: 0, app: { folder: 'dist/preview/browser' }, now: NOW, zone: ZONE });
const browser = await chromium.launch({ executablePath: await ensureChromium({ fullBrowser: true }) });

for (const [name, device, path] of SCREENSHOTS) {
  const page = await browser.newPage({ ...device, locale: 'en-GB', timezoneId: ZONE, serviceWorkers: 'block' });
  await page.clock.install({ time: NOW });
  await presetLogin(page, sandbox, 'demo');
  await page.goto(`${sandbox.origin}/demo/${path}`, { waitUntil: 'networkidle' });
  // Waits until the notification cards that appear at startup have disappeared.
  await page.clock.fastForward(10_000);
  await page.waitForTimeout(2000);
  await page.screenshot({ path: `docs/screenshots/${name}.jpg`, quality: 85 });
  await page.close();
}

await browser.close();
await sandbox.stop();
