import type { Locator, Page } from '@playwright/test';
import { inboxOf, sendAlert } from '@sandbox/features/alerts/records';
import { addMfaDevice } from '@sandbox/features/mfa/records';
import { POLL_GROUP_IDS } from '@sandbox/features/polls/questions';
import { updateLivePollGroup } from '@sandbox/features/polls/records';
import { CAST, PASSCODE, PASSWORD } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import type { Sandbox } from '@sandbox/server';
import { EXPERIMENTAL_MODE_ON } from '../support/demo-page-steps';
import { feedPost, choosePostAction } from '../support/feed-steps';
import { expect, test, waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { submitEmail, logIn } from '../support/login-steps';
import { meetingCards, fillMeetingForm } from '../support/meeting-steps';
import { openViaEmptyPage, softStep } from '../support/navigation';
import { openTab } from '../support/tabs';

type Step = (page: Page) => Promise<unknown>;

interface TextInput {
  name: string;
  path: string;
  /** Changes the event before the page opens. */
  arrange?: (demo: SandboxEvent) => void;
  /** Makes the field visible if the page hides it at first. */
  open?: (page: Page, demo: SandboxEvent) => Promise<unknown>;
  /** Opens the field again after a send. Only for fields that close when the text is sent. */
  reopen?: Step;
  field: (page: Page) => Locator;
  text?: string;
  send: Step;
  /** The URL to which the app navigates after a send. The test waits for this URL before it opens the next input. */
  leadsTo?: RegExp;
  failures?: number[];
  /** The request that contains the text. By default, any POST, PUT or PATCH. */
  request?: string;
  /** Set if closing the dialog clears the field, as for passwords. */
  isCleared?: true;
  /** Set if the sandbox rejects the text even without a simulated failure. */
  isRejected?: true;
}

const WRITES = /^(POST|PUT|PATCH) /;
/**
 * The responses that an input must survive: a server error, a rejection without a reason, and a lost connection (0).
 */
const FAILURES = [500, 400, 0];
/**
 * The only failure to test in the login form. After a server error or a lost connection, an error message replaces the
 * form.
 */
const REJECTION = [400];
const SESSION = 'modules/2/agenda/session/203';

const box = (name?: string) => (page: Page) => page.getByRole('textbox', { name });
const press = (name: string) => (page: Page) => button(page, name).click();
const tab = (name: string) => (page: Page) => openTab(page, name);
const inOrder =
  (...all: Step[]): Step =>
  async (page) => {
    for (const step of all) await step(page);
  };
const inDialog = (open: Step) => ({ open, reopen: open });

const postEditor = box("What's on your mind?");
/** Finds the poll's text box, but not the chat's, which is on the page until the poll's tab has opened. */
const pollAnswer = (page: Page) => page.locator('pv-text-poll').getByRole('textbox');
const noteBody = box('Write your notes here');
const codeCells = (page: Page) => page.getByLabel(/^Character/);
const ONE_TIME_CODE = { field: codeCells, text: '445566', isRejected: true } as const;
const logInAs =
  ({ email }: { email: string }) =>
  (page: Page) =>
    logIn(page, email);
const rate = inOrder(press('5 Stars'), press('Submit'));
const openFeedbackText = inOrder(rate, (page) => page.getByText('2 of 3').waitFor(), press('Go to next question'));
const addSurveyToInbox = (demo: SandboxEvent) => {
  for (const { alert } of inboxOf(demo, CAST.maya))
    if (alert?.embedded_survey_id) alert.embedded_survey_id = POLL_GROUP_IDS.travel;
};
const openPopupSurvey = (page: Page, demo: SandboxEvent) => {
  sendAlert(demo, {
    title: 'How was the keynote?',
    description_short: 'It takes a minute.',
    alert_type: 'popup',
    embedded_survey_id: POLL_GROUP_IDS.sessionFeedback,
  });
  return openFeedbackText(page);
};
const password = (page: Page) => field(page, 'Password');

// prettier-ignore
const INPUTS: Record<string, TextInput[]> = {
  'the feed and the chats': [
    { name: 'post', path: 'modules/6/feed', open: (page) => page.getByRole('button', { name: "What's on your mind?" }).click(), field: postEditor, text: 'A fine view', send: press('Post') },
    { name: 'edited post', path: 'modules/6/feed', open: (page) => choosePostAction(feedPost(page, 'A fine view'), 'Edit Post'), field: postEditor, send: press('Save Changes') },
    { name: 'comment in the feed', path: 'modules/6/feed', field: (page) => feedPost(page, 'Standing room').getByRole('textbox'), send: (page) => feedPost(page, 'Standing room').getByLabel('Send comment').click() },
    { name: 'comment on a post', path: 'modules/6/feed/2', field: box(), send: press('Post') },
    { name: 'reply', path: 'modules/6/feed/2', open: (page) => page.getByRole('button', { name: /^Replied by/ }).first().click(), field: box('Write a reply...'), send: press('Post') },
    { name: 'chat', path: 'chat/1', field: box('Message'), send: (page) => box('Message')(page).press('Enter') },
    { name: "session's chat", path: 'modules/2/agenda/session/205', field: box('Say something...'), send: press('Send') },
    { name: 'chat in its popup', path: 'people/2', open: (page) => button(page.getByRole('main'), 'Chat').click(), field: box('Message'), send: press('Send') },
  ],
  'questions, polls and challenges': [
    { name: 'question', path: 'qanda/1', ...inDialog((page) => page.getByRole('button', { name: 'Ask A Question' }).click()), field: box('Type a question'), send: press('Submit') },
    { name: "session's question", path: SESSION, open: tab('Q&A'), field: box('Write a question'), send: press('Submit question') },
    { name: 'live poll', path: 'live-polling/1', field: box(), send: press('Submit') },
    { name: "session's poll", path: SESSION, open: tab('Poll'), field: pollAnswer, send: press('Submit') },
    { name: "session's feedback", path: SESSION, open: inOrder(tab('Feedback'), openFeedbackText), field: box(), send: press('Submit') },
    { name: 'survey', path: 'poll/3', open: press('Go to next question'), field: box(), send: press('Submit'), leadsTo: /complete$/ },
    { name: "challenge's answer", path: 'challenge/3', reopen: (page) => page.goBack(), field: box('Answer'), text: 'tide', send: press('Submit'), leadsTo: /\/response\?/ },
    { name: 'code entry', path: 'modules/10/gamification', open: press('Enter Code'), reopen: inOrder(press('All Challenges'), press('Enter Code')), field: box('Enter Code'), text: 'BEACON', send: press('Submit') },
  ],
  'surveys inside a poster or an alert': [
    { name: "poster's feedback", path: 'modules/14/abstracts/2', open: rate, field: box(), send: press('Submit') },
    { name: 'survey in the inbox', path: 'user/alerts', arrange: addSurveyToInbox, open: inOrder(press('Load survey'), press('Go to next question')), field: box(), send: press('Submit') },
    { name: 'survey in a popup', path: '404', open: openPopupSurvey, field: box(), send: press('Submit') },
  ],
  'notes, cards and the account': [
    { name: 'note', path: 'note/3', field: noteBody, send: press('Save'), leadsTo: /(?<!note\/3)$/ },
    { name: "session's note", path: SESSION, open: inOrder(tab('Notes'), press('New note'), (page) => box('Note title')(page).fill('Micro-hubs')), field: noteBody, send: press('Save') },
    { name: "contact's notes", path: 'user/business-cards', ...inDialog((page) => button(page, 'Notes').first().click()), field: box('Notes for'), send: press('Save') },
    { name: 'card exchange', path: 'people/2', ...inDialog(press('Exchange business cards')), field: box('Message'), send: press('Send') },
    { name: 'profile', path: 'user/profile', field: box('Write something about yourself'), send: press('Save') },
    { name: "profile's custom field", path: 'user/profile', field: box('Dietary requirements'), send: press('Save') },
    { name: "device's name", path: 'user/account', ...inDialog(press('Edit Device')), field: box('Device Name'), send: press('Save') },
    { name: 'password for personal data', path: 'user/account', ...inDialog(press('Request')), field: password, text: PASSWORD, isCleared: true, send: press('Confirm') },
  ],
  meetings: [
    { name: 'invitation', path: 'user/meetings', open: fillMeetingForm, field: box('Meeting Subject'), send: press('Send Invitation') },
    { name: "meeting's notes", path: 'user/meetings', ...inDialog((page) => meetingCards(page, 'Cargo bike pilot').getByRole('button', { name: 'View meeting', exact: true }).click()), field: box('Notes'), send: (page) => page.locator('pv-meeting-detail').getByRole('button', { name: 'Close' }).click() },
  ],
};

// prettier-ignore
const LOGIN_INPUTS: TextInput[] = [
  { name: 'passcode', path: '/passcode', field: (page) => field(page, 'Passcode'), text: PASSCODE, send: press('Confirm') },
  { name: 'e-mail address', path: '/private/login', field: box('Email Address'), text: CAST.maya.email, failures: REJECTION, send: press('Confirm') },
  { name: 'password', path: '/mfa/login', open: (page) => submitEmail(page, CAST.maya.email), field: password, text: PASSWORD, failures: REJECTION, send: (page) => password(page).press('Enter') },
  { name: 'registration', path: '/private/login', open: startRegistering, field: box('Last Name'), failures: REJECTION, send: press('Register') },
  { name: 'new password', path: '/demo/reset?uid=1&token=x', open: (page) => field(page, 'Confirm Password').fill('Tramline28!'), field: password, text: 'Tramline28!', isRejected: true, send: press('Confirm') },
  { name: 'event code', path: '/container', field: box('Enter Event Code'), text: 'tabs', request: 'GET /api/apps/tabs/', send: press('Enter') },
];

// prettier-ignore
const CODE_INPUTS: TextInput[] = [
  { name: "authenticator's first code", path: '/mfa', open: inOrder(logInAs(CAST.maya), press('Next')), ...ONE_TIME_CODE, send: press('Next') },
  { name: "authenticator's code", path: '/mfa', open: logInAs(CAST.tom), ...ONE_TIME_CODE, send: press('Next') },
  { name: 'e-mailed code', path: '/mfa-email', open: inOrder(logInAs(CAST.maya), press('Email me a code')), ...ONE_TIME_CODE, send: press('Next') },
  { name: "new device's code", path: '/demo/user/account', open: inOrder(logInAs(CAST.maya), press('Add Device'), press('Enter code')), ...ONE_TIME_CODE, send: press('Confirm') },
];

async function startRegistering(page: Page): Promise<void> {
  await submitEmail(page, 'ines@example.com');
  await field(page, 'First Name').fill('Inês');
  for (const label of ['Password', 'Confirm Password']) await field(page, label).fill('Tramline28!');
}

/** Waits until a toast, an alert dialog or a page reports the failure, and closes toasts and dialogs. */
async function expectFailureShown(page: Page): Promise<void> {
  const toasts = page.locator('pv-notification.warn');
  const ok = page.getByRole('alertdialog').getByRole('button', { name: 'Ok' });
  await expect(toasts.or(ok).or(page.getByText("We didn't catch your answer")).first()).toBeVisible();
  if (await ok.isVisible()) await ok.click();
  await expect(ok).toHaveCount(0);
  await clearToasts(page);
}

/** Closes all toasts, because some don't close automatically. */
async function clearToasts(page: Page): Promise<void> {
  const toasts = page.locator('pv-notification');
  await expect(async () => {
    await page.clock.fastForward(7000);
    for (const toast of await toasts.all()) await button(toast, 'Dismiss notification').click({ timeout: 1000 });
    await expect(toasts).toHaveCount(0, { timeout: 1000 });
  }).toPass({ timeout: 15_000 });
}

/** Returns the contents of all visible fields that aren't empty, in page order. */
const textsIn = (fields: Locator) =>
  fields
    .filter({ visible: true })
    .evaluateAll((all: HTMLInputElement[]) =>
      all.map((field) => (field.isContentEditable ? field.textContent : field.value)).filter(Boolean),
    );

/** Fills in the field, and sends its text with each simulated failure in turn. Finally sends it without a failure. */
async function sendUnderFaults(page: Page, sandbox: Sandbox, input: TextInput): Promise<void> {
  const { text = `Typed as a ${input.name}`, failures = FAILURES, request = WRITES } = input;
  const { traffic } = sandbox;
  const target = input.field(page);
  const earlierCount = traffic.requests().length;
  const statuses = () =>
    traffic
      .requests()
      .slice(earlierCount)
      .filter(({ url, body }) => `${decodeURIComponent(url)} ${JSON.stringify(body)}`.includes(text))
      .map(({ status }) => status);

  await input.open?.(page, sandbox.event('demo'));
  await target.first().fill(text);
  const otherFields = page.locator('form', { has: target }).locator('input, textarea, select');
  const restOfForm = await textsIn(otherFields);
  for (const status of failures) {
    const endFault = traffic.fail(request, { status });
    await test
      .step(`status ${status}`, async () => {
        await input.send(page);
        await expect.poll(statuses).toContain(status);
        await expectFailureShown(page);
        await input.reopen?.(page);
        if (input.isCleared) {
          await expect(target).toBeEmpty();
          await target.fill(text);
        }
        await expect.poll(async () => (await textsIn(target)).join('')).toBe(text);
        await expect.poll(() => textsIn(otherFields)).toEqual(restOfForm);
      })
      .finally(endFault);
  }
  const failedCount = statuses().length;
  await input.send(page);
  await expect.poll(() => statuses()[failedCount]).toBeGreaterThan(0);
  if (!input.isRejected) expect(statuses()[failedCount]).toBeLessThan(300);
  if (input.leadsTo) await expect(page).toHaveURL(input.leadsTo);
}

for (const [group, inputs] of Object.entries(INPUTS)) {
  test(`a failed send shows an error and keeps the form's texts: ${group}`, async ({ page, visit, sandbox, demo }) => {
    test.slow();
    updateLivePollGroup(demo, 1, { object_id: 52 });
    await visit('/demo/404', { as: CAST.maya, storage: EXPERIMENTAL_MODE_ON });
    await expect(page.locator('pv-error404')).toBeVisible();
    await waitForSubscribers(demo, { person: CAST.maya });
    addMfaDevice(demo, CAST.maya);
    for (const input of inputs) {
      await softStep(input.name, async () => {
        input.arrange?.(demo);
        await openViaEmptyPage(page, input.path);
        await clearToasts(page);
        await sendUnderFaults(page, sandbox, input);
      });
    }
  });
}

const SHOWN_WHILE_SENDING = [
  'post',
  'comment in the feed',
  'comment on a post',
  'reply',
  'chat',
  "session's chat",
  'question',
  "session's question",
];

test('a post, message or question is visible while it is being sent, and is sent only once', async ({
  page,
  visit,
  sandbox,
}) => {
  test.slow();
  await visit('/demo/404', { as: CAST.maya });
  await expect(page.locator('pv-error404')).toBeVisible();
  for (const input of Object.values(INPUTS)
    .flat()
    .filter(({ name }) => SHOWN_WHILE_SENDING.includes(name))) {
    await softStep(input.name, async () => {
      await openViaEmptyPage(page, input.path);
      await clearToasts(page);
      const text = `Sent slowly as a ${input.name}`;
      const draft = async () => (await textsIn(input.field(page))).join('');
      const sentRequests = () =>
        sandbox.traffic.requests(WRITES).filter(({ body }) => JSON.stringify([body]).includes(text));
      await input.open?.(page, sandbox.event('demo'));
      await input.field(page).first().fill(text);

      const release = sandbox.traffic.hold(WRITES);
      await input.send(page);
      await expect.poll(sentRequests).toHaveLength(1);
      await page.clock.fastForward(45_000);
      await expect(page.getByText(text).first()).toBeVisible();
      await expect(page.locator('pv-notification')).toHaveCount(0);
      release();
      await expect(page.getByRole('img', { name: 'Sending' })).toHaveCount(0);
      await expect.poll(draft).toBe('');
      expect(sentRequests()).toHaveLength(1);
    });
  }
});

for (const [group, inputs] of Object.entries({ 'the login': LOGIN_INPUTS, 'one-time codes': CODE_INPUTS })) {
  test(`a failed send shows an error and keeps the form's texts: ${group}`, async ({ page, visit, sandbox }) => {
    test.slow();
    addMfaDevice(sandbox.event('mfa'), CAST.tom);
    for (const input of inputs) {
      await softStep(input.name, async () => {
        await visit(input.path);
        await sendUnderFaults(page, sandbox, input);
      });
    }
  });
}
