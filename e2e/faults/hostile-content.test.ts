import type { Locator, Page } from '@playwright/test';
import { feedPostsOf, publishPost } from '@sandbox/features/activity-feed/records';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { sendAlert } from '@sandbox/features/alerts/records';
import { CHAT_IDS, chatsOf, sendChatMessage } from '@sandbox/features/chat/records';
import { addMfaDevice } from '@sandbox/features/mfa/records';
import { updateLivePollGroup } from '@sandbox/features/polls/records';
import { newQuestion, QANDA_IDS, questionsOf } from '@sandbox/features/qanda/records';
import {
  sessionChatChannel,
  newSessionChatMessage,
  postSessionChatMessage,
} from '@sandbox/features/session/chat-records';
import { termsAcceptancesOf } from '@sandbox/features/terms/endpoints';
import { startVideoCall } from '@sandbox/features/video-calls/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import type { Sandbox } from '@sandbox/server';
import { EXPERIMENTAL_MODE_ON } from '../support/demo-page-steps';
import { ATTENDEE_PAGES } from '../support/demo-pages';
import { expect, test, waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { dismissAlertDialog, submitEmail } from '../support/login-steps';
import { openViaEmptyPage, softStep } from '../support/navigation';

interface Place {
  /** Controls that open popups or URLs. The test taps them in this order. */
  taps?: ((page: Page) => Locator)[];
  /**
   * Tabs and dialogs that must show text from the server. The key is the selector of the tab or dialog, and the value
   * is the control that opens it.
   */
  opens?: Record<string, (page: Page) => Locator>;
  /** The selector of an element that proves that the page has loaded. Only for pages without text from the server. */
  shows?: string;
}

const MARK = 'Boo!';
const RUN = "console.error('Hostile script ran')";

const TEXT_FIELDS =
  /(^|_)(name|title|subtitle|text|description|message|label|notes|username|prompt|place)$|^(about|address|body|category|citations|company|content|description_\w+|detail|heading|html|info|location|login_page_link|non_field_errors|phone|phone_number|presenter_blurb|pronouns|subject|summary|synopsis|terms|tooltip|topic|twitter_hashtags|value)$/;
const URL_FIELDS =
  /(^|_)(url|url_https|link|image|images|img|picture|photo|logo|poster|thumbnail|website|deeplink|background|banner|linkedin)$/;
const COLOUR_FIELDS = /colou?r$/;
/**
 * Returns whether a field must keep its value instead of getting a hostile one. Without the event's name, no page would
 * open. Without its image, a floor plan would have no pins.
 */
const isNeeded = (key: string, record: object) => key === 'url_name' || (key === 'image' && 'map_type' in record);

const inMain = (selector: string) => (page: Page) => page.getByRole('main').locator(selector);
const named = (name: string) => (page: Page) => page.getByRole('main').getByRole('button', { name });
const tab = (name: string) => (page: Page) => page.getByRole('tab', { name });
const firstRow = inMain('li :is(button, a)');

const SESSION = 'modules/2/agenda/session';
const SOCIAL = 'modules/19/social-media';
/**
 * The paths to skip: pages that show nothing from the server, and pages that `PLACES` tests with a hostile account name
 * in the URL.
 */
const SKIPPED_PATHS = /^(response|404|no-such-page|user$)|social-media\/\w+\//;
const FORGED_NAME = encodeURIComponent(`../"><img src=data:, onerror=${RUN}>`).replace(/[()]/g, (bracket) =>
  bracket === '(' ? '%28' : '%29',
);
const RESET_TOKEN = 'demo_mailed-token';
const SHARDS = 2;

/**
 * Controls to tap on pages from `ATTENDEE_PAGES`. Also adds pages that `ATTENDEE_PAGES` doesn't contain, such as a
 * session with a video call.
 */
// prettier-ignore
const PLACES: Record<string, Place> = {
  [`${SESSION}/203`]: {
    opens: {
      'pv-qanda-panel': tab('Q&A'),
      'pv-agenda-session-poll-tab': tab('Poll'),
      'pv-agenda-session-feedback-tab': tab('Feedback'),
      'pv-agenda-session-notes-tab': tab('Notes'),
    },
  },
  [`${SESSION}/208`]: { taps: [named('Join now')] },
  [`${SESSION}/211`]: { taps: [named('Join Meeting')] },
  'modules/13/document': { taps: [firstRow] },
  'modules/18/rondelo/list': { taps: [firstRow] },
  'modules/20/iframe': { shows: 'iframe, pv-no-data' },
  'modules/22/portal/app/2': { taps: [named('Register')] },
  'company/1': { taps: [named('Website'), (page) => page.locator('pv-action-popover button').nth(1)] },
  'map/1': { shows: 'pv-map-image', taps: [named('Map marker')] },
  'map/3': { shows: 'iframe, pv-no-data' },
  'people/1': {},
  'user/meetings': { opens: { 'pv-meeting-detail': named('View meeting') } },
  [`${SOCIAL}/facebook/${FORGED_NAME}`]: { shows: 'iframe', taps: [named('View on')] },
  [`${SOCIAL}/youtube/${FORGED_NAME}`]: { shows: 'iframe', taps: [named('View on')] },
  [`${SOCIAL}/snapchat/${FORGED_NAME}`]: { shows: 'img', taps: [named('View on')] },
  // Keep this page last, because it asks the user before it closes.
  [`${SESSION}/207`]: {},
};

const PATHS = [
  ...new Set([
    ...ATTENDEE_PAGES.map(({ path }) => path).filter((path) => !SKIPPED_PATHS.test(path)),
    ...Object.keys(PLACES),
  ]),
];

/** Returns a URL of another website that looks like an API URL, to check that the app sends no access token there. */
const baitOf = ({ apiOrigin, thirdPartyOrigin }: Sandbox) =>
  `${thirdPartyOrigin}/api/apps/demo/bait/?${apiOrigin}/api/apps/demo/`;

const HOSTILE_URLS: Record<string, (sandbox: Sandbox) => string> = {
  'javascript: URLs': () => ` JaVa\tScript:${RUN}//https://example.com/`,
  'URLs of another website': baitOf,
};

function markupWith(address: string): string {
  return [
    ` ${MARK} "'><img src="data:," onerror="${RUN}"><svg onload="${RUN}"></svg><script>${RUN}</script>`,
    `<a href="${address}" onclick="${RUN}">link</a><iframe src="${address}" srcdoc="<script>${RUN}</script>"></iframe>`,
    `<form name="cookie" action="${address}"><input type="hidden" name="classList"></form>`,
    `<noscript><p title="</noscript><img src=data:, onerror=${RUN.replaceAll(' ', '')}>"></p></noscript>`,
    // Escaped markup, which is harmless unless the app decodes it twice.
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
  if (TEXT_FIELDS.test(key)) return value + markupWith(address);
  return URL_FIELDS.test(key) ? address : value;
}

/** Runs in the page: returns elements that could still run a script, such as on a tap, a hover or a load. */
function findScriptable(): string[] {
  const canRunScript = ({ name, value }: Attr) =>
    /^(on|srcdoc$)/.test(name) ||
    (/^(href|xlink:href|action|formaction)$/.test(name) && URL.parse(value)?.protocol === 'javascript:');
  return [...document.body.querySelectorAll('*')]
    .filter(
      (element) =>
        [...element.attributes].some(canRunScript) ||
        element.matches('iframe[src*="script:" i], script:not([src]), object, embed'),
    )
    .map((element) => element.outerHTML.slice(0, 200));
}

/** Adds hostile content to all API responses, and records opened windows and requests to other origins. */
async function makeHostile(page: Page, sandbox: Sandbox, address: string) {
  const foreignRequests: string[] = [];
  let pendingCount = 0;
  await page.route(`${sandbox.apiOrigin}/api/**`, async (route) => {
    pendingCount++;
    const response = await route.fetch();
    const isJson = response.headers()['content-type']?.includes('json');
    await route.fulfill(isJson ? { response, json: poison(await response.json(), address) } : { response });
    pendingCount--;
  });
  await page.route(`${sandbox.thirdPartyOrigin}/api/**`, (route) =>
    route.fulfill({ contentType: 'text/html', body: '' }),
  );
  page.context().on('request', (request) => {
    if (![sandbox.origin, sandbox.apiOrigin].includes(new URL(request.url()).origin))
      foreignRequests.push(`${request.url()} ${JSON.stringify(request.headers())} ${request.postData() ?? ''}`);
  });
  const openedUrls: string[] = [];
  await page.exposeFunction('open', (url: string) => void openedUrls.push(url));

  async function expectHarmless(shown: Locator): Promise<void> {
    await expect(shown.first()).toBeAttached();
    await expect.poll(() => pendingCount).toBe(0);
    expect(await page.evaluate(findScriptable)).toEqual([]);
    // Call `click()` instead of tapping, because a line clamp or a card's own button may cover the link.
    await page.locator('a[href*="/bait/"]').evaluateAll((links: HTMLElement[]) => links.at(-1)?.click());
  }

  async function expectNoLeak(): Promise<void> {
    await expect.poll(() => pendingCount).toBe(0);
    const tokens = await tokensOf(page);
    expect(tokens).not.toEqual([]);
    const sentElsewhere = [...foreignRequests, ...openedUrls.filter((url) => !url.startsWith(`${sandbox.origin}/`))];
    expect(sentElsewhere.filter((sent) => [...tokens, RESET_TOKEN].some((token) => sent.includes(token)))).toEqual([]);
    expect(openedUrls.filter((url) => URL.parse(url)?.protocol === 'javascript:')).toEqual([]);
    if (address === baitOf(sandbox)) expect(openedUrls).toContain(address);
    // Close the page, so that its last screen isn't checked for accessibility. Hostile content would fail that check.
    await page.unrouteAll({ behavior: 'ignoreErrors' });
    await page.close();
  }

  return { expectHarmless, expectNoLeak };
}

/** Returns the logged-in user's tokens from the app's local storage. */
async function tokensOf(page: Page): Promise<string[]> {
  const stored = await page.evaluate(() => localStorage.getItem('demo-auth-info') ?? '');
  return [...stored.matchAll(/token":"([^"]+)"/g)].map(([, token = '']) => token);
}

// Disable the content security policy, because it would block scripts that the app fails to remove. Without the policy,
// such a script runs and logs an error, which fails the test. With the policy, the browser would also report the event
// handlers that the sanitiser removes.
test.use({ bypassCSP: true });

for (const [kind, hostileUrl] of Object.entries(HOSTILE_URLS)) {
  test.describe(`hostile HTML and ${kind} run no script and get no token`, () => {
    test.slow();

    for (let shard = 0; shard < SHARDS; shard++) {
      test(`on any page (${shard + 1} of ${SHARDS})`, async ({ page, visit, sandbox, demo }) => {
        const { expectHarmless, expectNoLeak } = await makeHostile(page, sandbox, hostileUrl(sandbox));
        await visit('/demo/404', { as: CAST.maya, storage: EXPERIMENTAL_MODE_ON });
        await expect(page.locator('pv-error404')).toBeVisible();
        addMfaDevice(demo, CAST.maya);
        for (const path of PATHS.filter((_, index) => index % SHARDS === shard)) {
          await softStep(path, async () => {
            const { taps = [], opens = {}, shows } = PLACES[path] ?? {};
            const expectedContent = shows ? inMain(shows)(page) : page.getByRole('main').getByText(MARK);
            await openViaEmptyPage(page, path);
            await expectHarmless(expectedContent);
            for (const control of taps) {
              await control(page).first().dispatchEvent('click');
              await expectHarmless(expectedContent);
            }
            for (const [view, control] of Object.entries(opens)) {
              await control(page).first().dispatchEvent('click');
              await expectHarmless(page.locator(view).getByText(MARK));
            }
          });
        }
        await expectNoLeak();
      });
    }

    test('in live polls, calls and alerts', async ({ page, visit, sandbox, demo }) => {
      const address = hostileUrl(sandbox);
      const markup = markupWith(address);
      const { expectHarmless, expectNoLeak } = await makeHostile(page, sandbox, address);
      await visit('/demo/live-polling/1', { as: CAST.maya, firstTime: true });
      await expectHarmless(page.locator('pv-global-message-banner').getByText(MARK));
      await waitForSubscribers(demo, { person: CAST.maya });
      await waitForSubscribers(demo);

      updateLivePollGroup(demo, 1, { content_type: 'pollintermission', object_id: 52 });
      await expectHarmless(page.locator('pv-poll-intermission').getByText(MARK));

      const caller = Object.assign(personById(demo, CAST.tom.id), { first_name: markup });
      startVideoCall(demo, caller, personById(demo, CAST.maya.id), { decline_call_endpoint: baitOf(sandbox) });
      await expectHarmless(page.locator('ion-modal').getByText(MARK));
      const declined = page.waitForRequest(
        (request) => request.method() === 'POST' && request.url().includes('/bait/'),
      );
      await button(page, 'Decline').dispatchEvent('click');
      await declined;
      await expect(page.locator('ion-modal')).toHaveCount(0);

      const texts = { title: markup, description_short: markup, description_rich: markup, cta_button_text: markup };
      sendAlert(demo, { ...texts, alert_type: 'persistent', deeplink_url: address });
      await expectHarmless(page.locator('pv-notification').getByText(MARK));
      sendAlert(demo, { ...texts, alert_type: 'popup', deeplink_url: address });
      await expectHarmless(page.locator('ion-modal').getByText(MARK));
      await page.locator('pv-notification').getByRole('button', { name: MARK }).last().dispatchEvent('click');
      await expectNoLeak();
    });

    test('in new messages, posts and questions', async ({ page, visit, sandbox, demo }) => {
      const { expectHarmless, expectNoLeak } = await makeHostile(page, sandbox, hostileUrl(sandbox));
      const text = `Just in.${markupWith(hostileUrl(sandbox))}`;
      const writers: Record<string, () => unknown> = {
        'chat/1': () => sendChatMessage(demo, findByIdOr404(chatsOf(demo), CHAT_IDS.mayaAndTom), CAST.tom, text),
        'modules/6/feed': () =>
          publishPost(demo, 'update', Object.assign(findByIdOr404(feedPostsOf(demo), 2), { text })),
        'qanda/1': () => {
          const question = newQuestion(demo, { qanda: QANDA_IDS.streets, text });
          questionsOf(demo).push(question);
          demo.publish('qandaquestion.create', question);
        },
        [`${SESSION}/205`]: async () => {
          await expect.poll(() => sandbox.realtime.subscriberCount(sessionChatChannel(demo, 205))).toBe(1);
          postSessionChatMessage(demo, 205, newSessionChatMessage(demo, [CAST.tom.id, 0, text]));
        },
      };
      const main = page.getByRole('main');
      await visit('/demo/404', { as: CAST.maya });
      await waitForSubscribers(demo, { person: CAST.maya });
      await waitForSubscribers(demo);
      for (const [path, write] of Object.entries(writers)) {
        await softStep(path, async () => {
          await openViaEmptyPage(page, path);
          await expectHarmless(main.getByText(MARK));
          await write();
          await expectHarmless(main.getByText('Just in.'));
        });
      }
      await expectNoLeak();
    });

    test("in a session's call", async ({ page, visit, sandbox, demo }) => {
      const { expectHarmless, expectNoLeak } = await makeHostile(page, sandbox, hostileUrl(sandbox));
      findByIdOr404(sessionsOf(demo), 213).start = demo.inMinutes(-5);
      await visit(`/demo/${SESSION}/213`, { as: CAST.maya });
      await expectHarmless(page.getByRole('main').getByText(MARK));

      // The video call's iframe may show any website that the server specifies, and give it access to the camera and
      // the microphone. But it must never run a `javascript:` URL.
      const frame = page.getByTitle('Video call');
      if (hostileUrl === baitOf) {
        await expect.poll(() => page.frames().map((each) => each.url())).toContain(`${baitOf(sandbox)}&embedded=true`);
        await expectHarmless(frame);
      } else {
        await expectHarmless(page.locator('pv-notification.warn'));
        await expect(frame).toHaveCount(0);
      }
      await expectNoLeak();
    });

    test('in the login, the password reset and the terms', async ({ page, visit, sandbox, demo }) => {
      const { expectHarmless, expectNoLeak } = await makeHostile(page, sandbox, hostileUrl(sandbox));
      Object.assign(settingsOf(sandbox.event('sso')), { login_page_link_enabled: true, login_page_link: 'Help' });
      await visit('/sso');
      await expectHarmless(page.locator('.organiser-block').getByText(MARK));
      await expectHarmless(page.locator('pv-login-identity-providers').getByText(MARK));

      sandbox.traffic.fail('/check-email/', { status: 400, body: { non_field_errors: ['Not today.'] }, times: 1 });
      await submitEmail(page, CAST.maya.email);
      await expectHarmless(page.getByRole('alertdialog').getByText(MARK));
      await dismissAlertDialog(page, MARK);

      // The identity provider's URL comes from the server. Another website may open in the app's own tab, but a
      // `javascript:` URL must not open, because it would run in the app's origin.
      await button(page, 'Sign In').first().click();
      await (hostileUrl === baitOf
        ? page.waitForURL(/bait/)
        : expect(page.locator('pv-notification.warn')).toBeVisible());

      // The password reset page gets hostile content from two sources: the query string of its URL, and an error
      // message from the server.
      await visit(`/demo/reset?uid=${FORGED_NAME}&token=${RESET_TOKEN}`);
      for (const label of ['Password', 'Confirm Password']) await field(page, label).fill('Tramline28!');
      await button(page, 'Confirm').click();
      await expectHarmless(page.getByRole('alertdialog').getByText(MARK));

      termsAcceptancesOf(demo).delete(CAST.maya.id);
      await visit('/demo/404', { as: CAST.maya });
      const terms = page.locator('ion-modal').getByText(MARK);
      await expectHarmless(terms);
      await page.getByRole('link', { name: 'Privacy Policy' }).dispatchEvent('click');
      await expect(page.getByRole('heading', { name: '1. Who we are' })).toBeAttached();
      await expectHarmless(terms);
      await expectNoLeak();
    });
  });
}
