import { CAST } from '../sandbox/platform/cast';
import { expect, test, untilListening, PHONE } from './support/journey';
test.use(PHONE);
for (const as of [undefined, CAST.maya])
test('headers ' + as?.email, async ({ page, visit, demo, sandbox }) => {
  const log: string[] = [];
  const start = Date.now();
  page.on('request', async (r) => { if (r.url().includes('/api/')|| r.url().includes('appConfig')) { const t = Date.now()-start; const h = await r.allHeaders(); log.push(`${t} ${r.method()} ${r.url().slice(0,200)} ` + JSON.stringify(Object.fromEntries(Object.entries(h).filter(([k]) => /^x-|auth|accept-l|ngsw/.test(k))))); } });
  for (const n of [1, 2]) {
    log.push('visit ' + n);
    await visit('/demo/modules/2/agenda/list', { as, firstTime: true });
    await expect(page.locator('pv-agenda-card').first()).toBeAttached();
    await untilListening(demo);
    await page.waitForTimeout(1000);
  }
  console.log(log.join('\n'));
});
