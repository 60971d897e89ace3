import type { AppSettings } from '@core/app/app-settings.model';
import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import type { Sandbox } from '@sandbox/server';
import {
  EXPERIMENTAL_MODE_ON,
  expectDemoPageLoaded,
  openDemoPage,
  unlinkLivePoll,
  checkEachPage,
} from '../support/demo-page-steps';
import { ATTENDEE_PAGES } from '../support/demo-pages';
import { expect, test } from '../support/journey';

const SHARDS = 2;
const ODD_ID = 900_000;

/** Texts that people write, of which the server may have none. */
const TEXT_FIELDS = /(^|_)(name|title|subtitle|text|description|summary|about|company|label|heading|image|logo)$/;

/** A second record of the same kind that has no texts, no lists and nobody who wrote it or belongs to it. */
function oddCopy(record: object): object {
  const isLost = (name: string, value: unknown) => typeof value === 'object' || TEXT_FIELDS.test(name);
  return Object.fromEntries(
    Object.entries(record).map(([name, value]: [string, unknown]) => {
      if (name === 'id') return [name, typeof value === 'number' ? value + ODD_ID : value];
      return [name, isLost(name, value) ? null : value];
    }),
  );
}

/** Puts a gap in front of every list, and an odd record at its end. */
function withOddRecords(value: unknown): unknown {
  if (Array.isArray(value)) {
    const first: unknown = value[0];
    const odd = first && typeof first === 'object' && 'id' in first ? [oddCopy(first)] : [];
    return [null, ...value.map(withOddRecords), ...odd];
  }
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, withOddRecords(field)]));
}

async function sendOddRecords(page: Page, { apiOrigin }: Sandbox): Promise<void> {
  await page.route(`${apiOrigin}/api/**`, async (route) => {
    const response = await route.fetch();
    const isJson = response.headers()['content-type']?.includes('json');
    await route.fulfill(isJson ? { response, json: withOddRecords(await response.json()) } : { response });
  });
  await page.route(`${apiOrigin}/api/apps/demo/`, async (route) => {
    const response = await route.fetch();
    const settings = (await response.json()) as AppSettings;
    await route.fulfill({ response, json: { ...settings, languages: undefined, theme: null, mfa_security: '' } });
  });
}

for (let shard = 0; shard < SHARDS; shard++) {
  test(`one odd record costs no page the others (${shard + 1} of ${SHARDS})`, async ({
    page,
    visit,
    sandbox,
    demo,
  }) => {
    unlinkLivePoll(demo);
    await sendOddRecords(page, sandbox);
    await visit('/demo/404', { as: CAST.maya, storage: EXPERIMENTAL_MODE_ON });
    await checkEachPage(
      ATTENDEE_PAGES.filter((_, index) => index % SHARDS === shard),
      async (demoPage) => {
        await openDemoPage(page, 'demo', demoPage);
        await expectDemoPageLoaded(page, demoPage);
        await expect(page.locator('body')).not.toContainText(/\b(null|undefined|NaN|Invalid Date)\b/, {
          useInnerText: true,
        });
      },
    );
    await page.unrouteAll({ behavior: 'ignoreErrors' });
    await page.close();
  });
}
