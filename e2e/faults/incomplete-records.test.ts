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
const ID_OFFSET = 900_000;

/** The names of text and image fields, whose values may be missing. */
const TEXT_FIELDS = /(^|_)(name|title|subtitle|text|description|summary|about|company|label|heading|image|logo)$/;

/** Returns a copy of a record with a new id. All text, images, lists and related records are replaced by null. */
function incompleteCopy(record: object): object {
  const isNulled = (name: string, value: unknown) => typeof value === 'object' || TEXT_FIELDS.test(name);
  return Object.fromEntries(
    Object.entries(record).map(([name, value]: [string, unknown]) => {
      if (name === 'id') return [name, typeof value === 'number' ? value + ID_OFFSET : value];
      return [name, isNulled(name, value) ? null : value];
    }),
  );
}

/** Adds `null` at the start of every list, and an incomplete record at its end. */
function withIncompleteRecords(value: unknown): unknown {
  if (Array.isArray(value)) {
    const first: unknown = value[0];
    const incomplete = first && typeof first === 'object' && 'id' in first ? [incompleteCopy(first)] : [];
    return [null, ...value.map(withIncompleteRecords), ...incomplete];
  }
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, withIncompleteRecords(field)]));
}

async function sendIncompleteRecords(page: Page, { apiOrigin }: Sandbox): Promise<void> {
  await page.route(`${apiOrigin}/api/**`, async (route) => {
    const response = await route.fetch();
    const isJson = response.headers()['content-type']?.includes('json');
    await route.fulfill(isJson ? { response, json: withIncompleteRecords(await response.json()) } : { response });
  });
  await page.route(`${apiOrigin}/api/apps/demo/`, async (route) => {
    const response = await route.fetch();
    const settings = (await response.json()) as AppSettings;
    await route.fulfill({ response, json: { ...settings, languages: undefined, theme: null, mfa_security: '' } });
  });
}

for (let shard = 0; shard < SHARDS; shard++) {
  test(`each page with incomplete records still shows its complete records (${shard + 1} of ${SHARDS})`, async ({
    page,
    visit,
    sandbox,
    demo,
  }) => {
    unlinkLivePoll(demo);
    await sendIncompleteRecords(page, sandbox);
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
