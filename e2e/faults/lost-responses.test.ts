import arabic from '@assets/i18n/ar.json' with { type: 'json' };
import type { Locator, Page } from '@playwright/test';
import { meetingsOf } from '@sandbox/features/meetings/records';
import { updateLivePollGroup, pollById, pollGroupsOf } from '@sandbox/features/polls/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { modulesOf } from '@sandbox/platform/modules';
import { settingsOf } from '@sandbox/platform/settings';
import { fastForwardUntil } from '../support/clock';
import { delayResponse } from '../support/delay-response';
import { expect, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { meetingCards, fillMeetingForm } from '../support/meeting-steps';
import { navigateInApp } from '../support/navigation';

const SPEAKERS = `/demo/modules/${MODULE_IDS.speakers}/people`;

for (const [name, status] of Object.entries({ 'gets a 500': 500, 'loses the connection': 0 })) {
  test(`if a start-up request ${name} once, the app retries it automatically`, async ({
    page,
    visit,
    sandbox,
    demo,
  }) => {
    const succeededPaths = (from = 0) =>
      new Set(
        sandbox.traffic
          .requests(/^GET/)
          .slice(from)
          .filter((request) => request.status === 200)
          .map(({ url }) => url.split('?')[0] ?? ''),
      );
    await visit(SPEAKERS, { as: CAST.maya });
    await waitForSubscribers(demo, { person: CAST.maya });
    await page.waitForLoadState('networkidle');
    const requiredPaths = [...succeededPaths()];
    const earlierCount = sandbox.traffic.requests(/^GET/).length;

    for (const path of requiredPaths) sandbox.traffic.fail(new RegExp(`^GET ${path}(\\?|$)`), { status, times: 1 });
    await page.reload();
    await expect
      .poll(async () => {
        await page.clock.fastForward(1000);
        const retriedPaths = succeededPaths(earlierCount);
        return requiredPaths.filter((path) => !retriedPaths.has(path));
      })
      .toEqual([]);

    findByIdOr404(modulesOf(demo), MODULE_IDS.agenda).name = 'Programme';
    demo.publish('module.update');
    await fastForwardUntil(page, (expectNow) => expectNow(page.getByRole('link', { name: 'Programme' })).toBeVisible());
  });
}

const LIVE_POLL = '/demo/live-polling/1';
const QUESTIONS = '/pollgroups/5/';

/**
 * Never responds to the next matching request. The returned function returns 1 if that request has been sent, and 0
 * otherwise.
 */
async function hang(page: Page, url: string | RegExp): Promise<() => number> {
  let hanging = 0;
  await page.route(
    url,
    () => {
      hanging++;
    },
    { times: 1 },
  );
  return () => hanging;
}

test('a live poll shows the presenter’s next question even if its request fails or gets no response', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit(LIVE_POLL, { as: CAST.maya });
  await waitForSubscribers(demo);
  await expect(button(page, 'Free buses')).toBeVisible();
  await page.clock.fastForward(3000);
  await page.waitForLoadState('networkidle');

  // Adds a question and makes it the live poll's current question, so that the app must load it.
  const showNewQuestion = async (title: string) => {
    const question = { ...pollById(demo, 52), id: demo.nextId(), title };
    findByIdOr404(pollGroupsOf(demo), 5).polls.push(question);
    updateLivePollGroup(demo, 1, { object_id: question.id });
    const heading = page.getByRole('heading', { name: title });
    await fastForwardUntil(page, (expectNow) => expectNow(heading).toBeVisible());
  };
  sandbox.traffic.fail(QUESTIONS, { times: 1 });
  await showNewQuestion('What have we forgotten?');
  const hanging = await hang(page, `**${QUESTIONS}*`);
  await showNewQuestion('And what else?');
  expect(hanging()).toBe(1);
});

for (const request of ['', 'edit-profile/']) {
  test(`a start continues automatically if ${request || 'the settings request'} gets no response`, async ({
    page,
    visit,
  }) => {
    const hanging = await hang(page, new RegExp(`/api/apps/demo/${request}$`));
    await visit(LIVE_POLL, { as: CAST.maya });
    await expect.poll(hanging).toBe(1);
    await expect(async () => {
      await page.clock.fastForward(20_000);
      await expect(button(page, 'Free buses')).toBeVisible({ timeout: 1000 });
    }).toPass();
  });
}

test('a slow single sign-on keeps the splash screen, and opens the login page if it fails', async ({
  page,
  visit,
  sandbox,
}) => {
  const release = sandbox.traffic.hold('/exchange-token/');
  await visit('/private?sso_token=once');
  await expect.poll(() => sandbox.traffic.requests('/exchange-token/')).toHaveLength(1);
  await page.clock.fastForward(60_000);
  await expect(page.locator('#pv-splashscreen')).toBeVisible();
  sandbox.traffic.fail('/exchange-token/', { status: 0 });
  release();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(page).toHaveURL('/private/login');
});

test('a button looks busy while its request takes a minute, and a second click sends no other request', async ({
  page,
  visit,
  sandbox,
}) => {
  const release = sandbox.traffic.hold('/email-survey-responses/');
  await visit('/demo/user/surveys', { as: CAST.maya });
  const email = button(page, 'Email My Surveys');
  await email.click();
  await expect(email).toHaveAttribute('aria-busy', 'true');
  await email.click();
  await page.clock.fastForward(60_000);
  await expect(email).toHaveAttribute('aria-busy', 'true');
  expect(sandbox.traffic.requests('/email-survey-responses/')).toHaveLength(1);

  release();
  await expect(page.getByText('Surveys have been sent')).toBeVisible();
});

interface UserAction {
  name: string;
  path: string;
  request: string;
  act: (page: Page) => Promise<unknown>;
  /** Text that the app shows if the server has processed the request, but the response is lost. */
  shows: string;
}

const SUBMIT = 'POST /api/apps/demo/pollresponses/submit/';
const clickInOrder =
  (...names: string[]) =>
  async (page: Page) => {
    for (const name of names) await button(page, name).click();
  };
const respondToMeeting = (response: string) => (page: Page) =>
  button(meetingCards(page, 'night buses'), response).click();
const star = (page: Page) =>
  page
    .locator('pv-agenda-card')
    .filter({ hasText: 'fifteen-minute' })
    .getByLabel(/event schedule/)
    .click();

// prettier-ignore
const USER_ACTIONS: UserAction[] = [
  { name: 'an accepted meeting', path: 'user/meetings?initialTab=requests', request: '/accept/', act: respondToMeeting('Accept'), shows: 'Meeting has been accepted' },
  { name: 'a declined meeting', path: 'user/meetings?initialTab=requests', request: '/reject/', act: respondToMeeting('Decline'), shows: 'Meeting has been declined' },
  { name: 'a session added to the schedule', path: 'modules/2/agenda', request: '/subscribe/', act: star, shows: 'Session added to your event schedule' },
  { name: 'a vote in a live poll', path: 'live-polling/1', request: SUBMIT, act: clickInOrder('Free buses', 'Submit'), shows: 'Response submitted!' },
  { name: "a survey's answer", path: 'poll/2', request: SUBMIT, act: clickInOrder('4 Stars', 'Submit'), shows: '2 of 5' },
  { name: 'an accepted business card', path: 'user/business-cards', request: '/accept/', act: (page) => button(page, 'Accept').first().click(), shows: 'Your Contacts 15' },
  { name: 'a business card sent without a response', path: 'people/2', request: '/exchange-cards/', act: clickInOrder('Exchange business cards', 'Send'), shows: 'It may have gone through all the same.' },
];

for (const { name, path, request, act, shows } of USER_ACTIONS) {
  test(`if only the response is lost, the app still shows the actual result: ${name}`, async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit(`/demo/${path}`, { as: CAST.maya });
    sandbox.traffic.fail(request, { status: 504, afterProcessing: true });
    await act(page);
    await expect(page.getByText(shows)).toBeVisible();
    expect(sandbox.traffic.requests(request)).toHaveLength(1);
  });
}

const sendCode = async (page: Page) => {
  await page.getByRole('textbox').fill('BEACON');
  await button(page, 'Submit').click();
};

for (const [name, path, request, send, shows] of [
  ["a survey's last answer", 'poll/4', '/submit/', clickInOrder('Harbour fish stew', 'Submit'), 'Noted'],
  ['the code of a challenge', 'challenge/3', '/code/', sendCode, 'INCORRECT!'],
  [
    'a hidden challenge’s code',
    'modules/10/gamification',
    '/try-code/',
    async (page: Page) => {
      await button(page, 'Enter Code').click();
      await sendCode(page);
    },
    'Congratulations!',
  ],
] as const) {
  test(`after half a minute without a response, the user can resend ${name}`, async ({ page, visit }) => {
    await visit(`/demo/${path}`, { as: CAST.maya });
    const hanging = await hang(page, `**${request}`);
    await send(page);
    await expect.poll(hanging).toBe(1);
    await page.clock.fastForward(30_000);
    await send(page);
    await expect(page.getByRole('heading', { name: shows }).or(page.getByRole('alert').getByText(shows))).toBeVisible();
  });
}

test('a new meeting is created once, and with its invitee, although no response arrives', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  await visit('/demo/user/meetings', { as: CAST.maya });
  const earlierCount = meetingsOf(demo).length;
  for (const request of ['meetings', 'meeting_invitees'])
    sandbox.traffic.fail(`POST /api/apps/demo/mbookings/${request}/`, { status: 504, afterProcessing: true });
  await fillMeetingForm(page);
  await page.getByRole('textbox', { name: 'Meeting Subject' }).fill('Kerbside survey');
  await button(page, 'Send Invitation').click();
  await expect(page.getByText('Your meeting request has been sent')).toBeVisible();
  expect(
    meetingsOf(demo)
      .slice(earlierCount)
      .map(({ responses }) => [...responses.keys()]),
  ).toEqual([[CAST.maya.id, CAST.tom.id]]);
});

test('a chat opens although the request for the list of chats gets no response', async ({ page, visit, sandbox }) => {
  sandbox.traffic.hold(/^GET .*\/chats\/\?/);
  await visit('/demo/people/5', { as: CAST.maya });
  await button(page.getByRole('main'), 'Chat').click();
  await page.clock.fastForward(3000);
  await expect(page.getByRole('textbox', { name: 'Message' })).toBeVisible();
});

test('if a document’s download token arrives late, a button appears that opens the document', async ({
  page,
  visit,
  sandbox,
}) => {
  const setUserActivation = (value: boolean) =>
    page.evaluate(
      (isActive) =>
        void Object.defineProperty(navigator.userActivation, 'isActive', { value: isActive, configurable: true }),
      value,
    );
  const release = sandbox.traffic.hold('/get-download-token/');
  await visit('/demo/modules/13/document', { as: CAST.maya });
  await page.getByRole('main').getByRole('listitem').first().click();
  await page.clock.fastForward(1000);
  await expect(page.getByRole('button', { name: 'Loading' })).toBeVisible();

  await setUserActivation(false);
  release();
  const offer = page.getByRole('button', { name: 'Ready to open' });
  await expect(offer).toBeVisible();
  await expect(page.getByRole('button', { name: 'Loading' })).toBeHidden();
  expect(sandbox.traffic.requests('/download/?token=')).toEqual([]);
  await setUserActivation(true);
  await offer.click();
  await expect.poll(() => sandbox.traffic.requests('/download/?token=')).toHaveLength(1);
  await expect(offer).toBeHidden();
});

test('an Arabic event switches to Arabic texts although their file fails to load at first', async ({
  page,
  visit,
  demo,
}) => {
  settingsOf(demo).languages = [{ language_code: 'ar', title: 'العربية' }];
  await page.route('**/i18n/ar.json*', (route) => route.abort(), { times: 1 });
  await visit('/demo/404');
  await expect(page.getByRole('button', { name: 'Take me home' })).toBeVisible();
  await expect(page.getByRole('button', { name: arabic.ERR0R_404_BUTTON })).toBeVisible();
});

const TAKES_LONG = 'This is taking a bit longer than usual';

/** Moves the page's clock on until the given element appears, and returns how many seconds that takes. */
async function secondsUntil(page: Page, shown: Locator): Promise<number> {
  let seconds = 0;
  while (!(await shown.isVisible())) {
    await page.clock.runFor(1000);
    seconds++;
    // Also let some real time pass, which responses and rendering need. `runFor` only moves the controlled clock.
    await page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn))));
  }
  return seconds;
}

test('an event opens although each response takes 45 seconds, and shows a notice meanwhile', async ({
  page,
  visit,
  sandbox,
}) => {
  await delayResponse(page, /\/api\//, 45_000);
  await visit(SPEAKERS, { as: CAST.maya });
  await secondsUntil(page, page.getByText(TAKES_LONG));
  expect(await secondsUntil(page, page.getByText('Mateo Álvarez'))).toBeLessThan(180);
  await expect(page).toHaveURL(SPEAKERS);
  expect(sandbox.traffic.requests(/^GET \/api\/apps\/demo\/$/)).toHaveLength(1);
});

for (const [name, path, request, shows] of [
  ['a library video', 'modules/12/videolibrary/video/1', /playback/, 'A first look at the summit'],
  ['a widget page', 'modules/17/widget', /\/widget-/, 'Free coffee'],
] as const) {
  test(`${name} opens although its responses take 45 seconds, and shows a notice meanwhile`, async ({
    page,
    visit,
  }) => {
    await visit('/demo/404', { as: CAST.maya });
    await expect(button(page, 'Take me home')).toBeVisible();
    await delayResponse(page, request, 45_000);
    await navigateInApp(page, `/demo/${path}`);
    const main = page.getByRole('main');
    await secondsUntil(page, main.getByText(TAKES_LONG));
    await expect(page.locator('pv-notification')).toHaveCount(0);
    await button(main, 'Try again').click();
    await secondsUntil(page, main.getByText(shows));
    await expect(page).toHaveURL(`/demo/${path}`);
  });
}

test('"Try again" sends a request immediately, even while the first request is still pending', async ({
  page,
  visit,
  sandbox,
}) => {
  const documents = '/modules/13/document/documents/';
  const requestCount = () => sandbox.traffic.requests(documents).length;
  // Make the random delay before the automatic retry as long as possible, so that the test can click "Try again" before
  // this retry.
  await page.addInitScript(() => (Math.random = () => 0.99));
  await visit('/demo/404', { as: CAST.maya });
  await expect(button(page, 'Take me home')).toBeVisible();
  const release = sandbox.traffic.hold(documents);
  await navigateInApp(page, '/demo/modules/13/document');
  await expect.poll(requestCount).toBe(1);
  const tryAgain = button(page.getByRole('main'), 'Try again');
  await secondsUntil(page, tryAgain);
  expect(requestCount()).toBe(1);
  await tryAgain.click();
  await expect.poll(requestCount).toBe(2);
  release();
});

test('a page opens although the token refresh takes 45 seconds, and shows a notice meanwhile', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/demo/404', { as: CAST.maya });
  await expect(button(page, 'Take me home')).toBeVisible();
  await page.waitForLoadState('networkidle');
  sandbox.logins.expireTokens();
  await delayResponse(page, '**/refresh-token/', 45_000);
  await navigateInApp(page, '/demo/people/5');
  await secondsUntil(page, page.getByText(TAKES_LONG));
  await button(page, 'Try again').click();
  await secondsUntil(page, page.getByRole('heading', { name: 'Jonas Weber' }));
  await expect(page).toHaveURL('/demo/people/5');
  expect(sandbox.traffic.requests('/refresh-token/')).toHaveLength(1);
});
