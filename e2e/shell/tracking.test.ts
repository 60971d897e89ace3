import type { Page } from '@playwright/test';
import { moduleLink, sendAlert } from '@sandbox/features/alerts/records';
import { trackingTagsOf } from '@sandbox/features/tracking/endpoints';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { expect, test, waitForSubscribers } from '../support/journey';

const { maya } = CAST;
const CONSENT = { 'demo-cookie-preferences': JSON.stringify({ cookies_dismissed: true, allow_analytics: true }) };
const GA4 = { id: 1, tag_type: 'gtag', token: 'G-ORGANISER' } as const;
const HOTJAR = { id: 2, tag_type: 'hotjar', token: '4711' } as const;

const press = (page: Page, name: string) => page.getByRole('button', { name }).click();
const sentToGoogle = (page: Page) => page.evaluate<string>('JSON.stringify(window.dataLayer ?? [])');

const setCookies = (...names: string[]) => names.map((name) => `document.cookie = '${name}=1; path=/';`).join('');

const skipsPageView = (options: unknown) =>
  (options as { send_page_view?: boolean } | undefined)?.send_page_view === false;

let scripts: string[];

test.beforeEach(async ({ context }) => {
  scripts = [];
  await context.route(/googletagmanager|hotjar/, (route) => {
    scripts.push(new URL(route.request().url()).pathname);
    const body = setCookies('_ga', '_ga_ORGANISER', '_hjid', '_hjSession_4711', 'muxData');
    return route.fulfill({ contentType: 'text/javascript', body });
  });
});

test('trackers load only after consent, and are removed when the user withdraws it', async ({ page, visit, demo }) => {
  trackingTagsOf(demo).push(GA4, GA4, HOTJAR);
  await visit('/demo', { as: maya, firstTime: true });
  await waitForSubscribers(demo, { person: maya });
  await expect(page.getByRole('button', { name: 'Accept All' })).toBeVisible();
  expect(scripts).toEqual([]);

  await press(page, 'Accept All');
  await expect.poll(() => scripts.toSorted()).toEqual(['/c/hotjar-4711.js', '/gtag/js']);
  await page.evaluate(setCookies('_ga_WEBSITE', '_hjSession_1'));
  await expect.poll(() => sentToGoogle(page)).toContain('G-ORGANISER');
  await page.getByRole('link', { name: 'Agenda', exact: true }).click();
  await expect.poll(() => sentToGoogle(page)).toContain('"page_path","2":"/demo/modules/2/agenda');
  expect(await sentToGoogle(page)).toContain('user(maya@example.com).app(demo).module(2)');
  expect(await page.evaluate('String(dataLayer[0])')).toBe('[object Arguments]');
  // Each analytics event must have a Google Analytics property's id in `send_to`. A group's name there would reach only
  // the properties in that group. The app itself reports page views, so `config` commands must not count any.
  const sent = await page.evaluate<unknown[][]>('dataLayer.map((command) => Array.from(command))');
  const events = sent.filter(([command]) => command === 'event').map(([, , details]) => details);
  expect(events).toContainEqual(expect.objectContaining({ send_to: 'G-ORGANISER' }));
  const countingConfigs = sent.filter(([command, , options]) => command === 'config' && !skipsPageView(options));
  expect(countingConfigs).toEqual([]);

  await press(page, 'Profile');
  await press(page, 'Cookie Consent');
  await page.getByRole('switch', { name: 'Analytics cookies' }).uncheck();
  await Promise.all([page.waitForEvent('load'), press(page, 'Save Selection')]);
  await expect(page.getByRole('link', { name: 'Agenda', exact: true })).toBeVisible();
  // The app deletes only the cookies of its own trackers, and keeps the cookies that the organiser's website has set.
  const remaining = ['_ga_WEBSITE=1; _hjSession_1=1', 'undefined', 'undefined'];
  expect(await page.evaluate('[document.cookie, typeof gtag, typeof hj]')).toEqual(remaining);
  expect(scripts).toHaveLength(2);
});

test('each page view is counted once, with a title that leaves out the number of alerts', async ({
  page,
  visit,
  demo,
}) => {
  trackingTagsOf(demo).push(GA4, HOTJAR);
  sendAlert(demo, { title: 'Room change', description_short: 'Details follow.' });
  await visit('/demo', { as: maya, storage: CONSENT });
  const values = (key: string) =>
    page.evaluate<string[]>(`(window.dataLayer ?? []).flatMap(({ 1: what, 2: value }) =>
      what === '${key}' ? value : (what.${key} ?? []))`);
  await expect.poll(() => values('page_path')).toEqual(['/demo/modules/1/html']);
  await expect(page).toHaveTitle(/^\(\d+\) Welcome/);

  await page.getByRole('link', { name: 'Agenda', exact: true }).click();
  await expect(page).toHaveURL(/activeDate=/);
  await page.keyboard.press('ArrowRight');
  await expect(page.getByRole('heading', { name: '11 June 2026' })).toBeVisible();
  await page.getByRole('link', { name: 'Live Polls', exact: true }).click();
  await expect(page).toHaveURL(/live-polling/);
  const otherPaths = ['/demo/modules/2/agenda/list', '/demo/live-polling/1'];
  await expect.poll(() => values('page_path')).toEqual(['/demo/modules/1/html', ...otherPaths]);
  expect((await values('page_title')).filter((title) => title.startsWith('('))).toEqual([]);
  // Hotjar's script itself counts the first page, so the app reports only the others.
  expect(await page.evaluate('hj.q')).toEqual(otherPaths.map((path) => ['vpv', path]));
});

test('withdrawing consent in one tab removes the trackers from the others', async ({ page, context, visit, demo }) => {
  trackingTagsOf(demo).push(GA4);
  await visit('/demo', { as: maya, storage: CONSENT });
  await expect.poll(() => sentToGoogle(page)).toContain('G-ORGANISER');

  const other = await context.newPage();
  await other.goto('/demo');
  await press(other, 'Profile');
  await press(other, 'Cookie Consent');
  await other.getByRole('switch', { name: 'Analytics cookies' }).uncheck();
  await press(other, 'Save Selection');
  await expect.poll(() => page.evaluate('typeof gtag')).toBe('undefined');
});

test('trackers don’t get the token of an e-mailed link', async ({ page, visit, demo }) => {
  trackingTagsOf(demo).push(GA4, HOTJAR);
  await visit('/demo/reset?uid=1&token=secret', { as: maya, storage: CONSENT });
  await expect.poll(() => sentToGoogle(page)).toContain('G-ORGANISER');
  expect(await sentToGoogle(page)).not.toContain('secret');
  expect(scripts).toEqual(['/gtag/js']);
});

for (const tags of [[GA4], [GA4, HOTJAR]]) {
  test(`a visit to another event is not reported to the first event’s ${tags.map(({ tag_type }) => tag_type).join(' or ')}`, async ({
    page,
    visit,
    demo,
    sandbox,
  }) => {
    trackingTagsOf(demo).push(...tags);
    await visit('/demo', { as: maya, storage: CONSENT });
    await waitForSubscribers(demo, { person: maya });
    await expect.poll(() => sentToGoogle(page)).toContain('G-ORGANISER');

    const next = sandbox.event('passcode');
    const link = { cta_button_text: 'Go there', deeplink_url: moduleLink(next, MODULE_IDS.agenda) };
    sendAlert(demo, { title: 'Next door', description_short: 'Join in.', alert_type: 'persistent', ...link });
    await press(page, 'Go there');
    await expect(page.getByRole('button', { name: 'Accept All' })).toBeVisible();
    await expect(page).toHaveURL(/\/passcode\//);

    expect(await sentToGoogle(page)).not.toContain('passcode');
    expect(await page.evaluate('typeof hj')).toBe('undefined');
    // The user's consent for the first event is still valid, so the app keeps that event's cookies.
    expect(await page.evaluate('document.cookie')).toContain('_ga_ORGANISER');
    await expect.poll(() => sandbox.realtime.subscriberCount(demo.name)).toBe(0);
  });
}
