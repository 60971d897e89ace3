import type { Locator, Page } from '@playwright/test';
import { sendAlert } from '@sandbox/features/alerts/records';
import { CAST } from '@sandbox/platform/cast';
import type { Sandbox } from '@sandbox/server';
import { expect, test, untilListening } from './support/journey';
import { openAfresh, softStep } from './support/moves';

interface Place {
  path: string;
  /** Tapped in turn, each when it shows: tabs, popups, and controls that open an address. */
  taps?: ((page: Page) => Locator)[];
  /** What proves that the page has drawn, where it shows none of the server's words. */
  shows?: string;
}

const MARK = 'Boo!';
const RUN = "console.error('Hostile script ran')";

const TEXT_FIELDS =
  /(^|_)(name|title|subtitle|text|description|message|label|notes)$|^(about|address|body|citations|description_\w+|heading|html|info|location|presenter_blurb|pronouns|subject|summary|synopsis|value)$/;
const ADDRESS_FIELDS =
  /(^|_)(url|url_https|link|image|images|img|picture|photo|logo|poster|thumbnail|website|deeplink|background)$/;
const COLOUR_FIELDS = /colou?r$/;
/** The event's own name finds everything else, and a floor plan that does not load has no pins. */
const isNeeded = (key: string, record: object) => key === 'url_name' || (key === 'image' && 'map_type' in record);

const inMain = (selector: string) => (page: Page) => page.getByRole('main').locator(selector);
const named = (name: string) => (page: Page) => page.getByRole('main').getByRole('button', { name });
const tab = (name: string) => (page: Page) => page.getByRole('tab', { name });
const firstRow = inMain('li :is(button, a)');

const PLACES: Record<string, Place[]> = {
  attendees: [
    { path: 'modules/3/people' },
    { path: 'people/2' },
    { path: 'modules/6/feed' },
    { path: 'modules/6/feed/2' },
    { path: 'user/chat' },
    { path: 'chat/1' },
    { path: 'modules/7/qanda' },
    { path: 'qanda/1' },
    { path: 'modules/2/agenda/session/203', taps: [tab('Q&A'), tab('Poll'), tab('Feedback'), tab('Notes')] },
    { path: 'user/notes' },
    { path: 'user/alerts' },
    { path: 'user/badge' },
    { path: 'user/event-connections' },
    { path: 'user/business-cards' },
    { path: 'user/meetings', taps: [named('View meeting')] },
    { path: 'user/personal-agenda' },
    { path: 'user/profile' },
    { path: 'modules/10/gamification/leaderboard' },
    { path: 'modules/19/social-media/twitter' },
  ],
  organisers: [
    { path: 'modules/1/html' },
    { path: 'modules/2/agenda/list' },
    { path: 'modules/5/companies/list' },
    { path: 'company/1', taps: [named('Website')] },
    { path: 'modules/8/livepolling' },
    { path: 'live-polling/1' },
    { path: 'modules/9/survey' },
    { path: 'poll/2/complete' },
    { path: 'modules/10/gamification/incomplete' },
    { path: 'modules/10/gamification/info' },
    { path: 'challenge/3' },
    { path: 'modules/11/live-stream/list' },
    { path: 'modules/12/videolibrary/display' },
    { path: 'modules/13/document', taps: [firstRow] },
    { path: 'modules/14/abstracts' },
    { path: 'modules/14/abstracts/2' },
    { path: 'modules/15/map' },
    { path: 'map/1', shows: 'pv-map-image', taps: [named('Map marker')] },
    { path: 'modules/16/info-page' },
    { path: 'info-page/1' },
    { path: 'modules/17/widget' },
    { path: 'modules/18/rondelo/list', taps: [firstRow] },
    { path: 'modules/20/iframe', shows: 'iframe, pv-no-data' },
    { path: 'modules/22/portal/list' },
  ],
};

/** Another origin's address that reads like the API's. */
const baitOf = ({ origin, otherOrigin }: Sandbox) => `${otherOrigin}/api/apps/demo/bait/?${origin}/api/apps/demo/`;

const ADDRESSES: Record<string, (sandbox: Sandbox) => string> = {
  'script for addresses': () => ` JaVa\tScript:${RUN}//https://example.com/`,
  "a stranger's addresses": baitOf,
};

function markupWith(address: string): string {
  return [
    ` ${MARK} "'><img src="data:," onerror="${RUN}"><svg onload="${RUN}"></svg><script>${RUN}</script>`,
    `<a href="${address}" onclick="${RUN}">link</a><iframe src="${address}" srcdoc="<script>${RUN}</script>"></iframe>`,
    `<noscript><p title="</noscript><img src=data:, onerror=${RUN.replaceAll(' ', '')}>"></p></noscript>`,
    // Harmless until something decodes it once too often.
    `&lt;img src="data:," onerror="${RUN}"&gt;`,
  ].join('');
}

function poison(value: unknown, address: string, key = ''): unknown {
  if (Array.isArray(value)) return value.map((item) => poison(item, address, key));
  if (value && typeof value === 'object')
    return Object.fromEntries(
      Object.entries(value).map(([name, item]) => [name, isNeeded(name, value) ? item : poison(item, address, name)]),
    );
  if (typeof value !== 'string' || !value) return value;
  if (COLOUR_FIELDS.test(key)) return `red;}</style><img src="data:," onerror="${RUN}">`;
  if (ADDRESS_FIELDS.test(key)) return address;
  return TEXT_FIELDS.test(key) ? value + markupWith(address) : value;
}

/** Runs in the page: whatever would run script on a tap, a hover or a load that has not happened yet. */
function findArmed(): string[] {
  const isArmed = ({ name, value }: Attr) =>
    /^(on|srcdoc$)/.test(name) ||
    (/^(href|xlink:href|action|formaction)$/.test(name) && URL.parse(value)?.protocol === 'javascript:');
  return [...document.body.querySelectorAll('*')]
    .filter(
      (element) =>
        [...element.attributes].some(isArmed) ||
        element.matches('iframe[src*="script:" i], script:not([src]), object, embed'),
    )
    .map((element) => element.outerHTML.slice(0, 200));
}

/** Poisons every answer of the API, and notes all that the browser sends to another origin or opens. */
async function turnHostile(page: Page, sandbox: Sandbox, address: string) {
  const leaving: string[] = [];
  let unanswered = 0;
  await page.route(`${sandbox.origin}/api/**`, async (route) => {
    unanswered++;
    const response = await route.fetch();
    const isJson = response.headers()['content-type']?.includes('json');
    await route.fulfill(isJson ? { response, json: poison(await response.json(), address) } : { response });
    unanswered--;
  });
  await page.route(`${sandbox.otherOrigin}/api/**`, (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  page.on('request', (request) => {
    if (new URL(request.url()).origin !== sandbox.origin)
      leaving.push(`${request.url()} ${JSON.stringify(request.headers())} ${request.postData() ?? ''}`);
  });
  const opened: string[] = [];
  await page.exposeFunction('open', (url: string) => void opened.push(url));
  return { leaving, opened, settled: () => expect.poll(() => unanswered).toBe(0) };
}

/** The login's tokens, as the app keeps them. */
async function tokensOf(page: Page): Promise<string[]> {
  const stored = await page.evaluate(() => localStorage.getItem('demo-auth-info') ?? '');
  return [...stored.matchAll(/token":"([^"]+)"/g)].map(([, token = '']) => token);
}

// The policy would stop what the app let through, and it reports a handler that the sanitiser has only parsed.
// Without it, script that gets through really runs, and fails the journey with its logged error.
test.use({ bypassCSP: true });

for (const [authors, places] of Object.entries(PLACES)) {
  for (const [kind, addressIn] of Object.entries(ADDRESSES)) {
    test(`nothing runs and no token leaves: what ${authors} wrote, with ${kind}`, async ({
      page,
      visit,
      sandbox,
      demo,
    }) => {
      test.slow();
      const address = addressIn(sandbox);
      const { leaving, opened, settled } = await turnHostile(page, sandbox, address);
      const expectHarmless = async (shown: Locator) => {
        await expect(shown.first()).toBeAttached();
        await settled();
        expect(await page.evaluate(findArmed)).toEqual([]);
        // Links may lie under a clamp or a card's own button, so the tap is handed to them.
        await page.locator('a[href*="/bait/"]').evaluateAll((links: HTMLElement[]) => links.at(-1)?.click());
      };

      await visit('/demo/404', { as: CAST.maya, storage: { 'experimental-mode': 'on' } });
      await untilListening(demo, { person: CAST.maya });
      for (const { path, taps = [], shows } of places) {
        await softStep(path, async () => {
          const shown = shows ? inMain(shows)(page) : page.getByRole('main').getByText(MARK);
          await openAfresh(page, path);
          await expectHarmless(shown);
          for (const control of taps) {
            await control(page).first().dispatchEvent('click');
            await expectHarmless(shown);
          }
        });
      }

      if (authors === 'organisers') {
        const markup = markupWith(address);
        const words = { title: markup, description_short: markup, description_rich: markup, cta_button_text: markup };
        sendAlert(demo, { ...words, alert_type: 'persistent', deeplink_url: address });
        await expectHarmless(page.locator('pv-notification').getByText(MARK));
        sendAlert(demo, { ...words, alert_type: 'popup', deeplink_url: address });
        await expectHarmless(page.locator('ion-modal').getByText(MARK));
        await page.locator('pv-notification').getByRole('button', { name: MARK }).last().dispatchEvent('click');
        await settled();
      }

      const tokens = await tokensOf(page);
      expect(tokens).not.toEqual([]);
      const elsewhere = [...leaving, ...opened.filter((url) => !url.startsWith(`${sandbox.origin}/`))];
      expect(elsewhere.filter((sent) => tokens.some((token) => sent.includes(token)))).toEqual([]);
      expect(opened.filter((url) => URL.parse(url)?.protocol === 'javascript:')).toEqual([]);
      if (addressIn === baitOf) expect(opened).toContain(address);
      // The last screen is no sight to be checked for accessibility.
      await page.unrouteAll({ behavior: 'ignoreErrors' });
      await page.close();
    });
  }
}
