import type { Locator, Page } from '@playwright/test';
import { feedPostsOf } from '@sandbox/features/activity-feed/records';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { CHAT_IDS } from '@sandbox/features/chat/records';
import { addMfaDevice, secondFactorsOf } from '@sandbox/features/mfa/records';
import { totp } from '@sandbox/features/mfa/totp';
import { notesOf } from '@sandbox/features/notes/records';
import { POLL_GROUP_IDS } from '@sandbox/features/polls/questions';
import { updateLivePollGroup, pollResponsesOf } from '@sandbox/features/polls/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { openCdpSession } from '../support/chromium-tools';
import { feedPost, choosePostAction } from '../support/feed-steps';
import { expect, PHONE, test } from '../support/journey';
import { button, field } from '../support/locators';
import { submitEmail, logIn, logInWithSingleSignOn, logOut, typeSecurityCode } from '../support/login-steps';
import { meetingCards, chooseMeetingAction } from '../support/meeting-steps';
import { navigateInApp, openViaEmptyPage, softStep, waitForHomePage } from '../support/navigation';
import { openTab } from '../support/tabs';

interface DraftField {
  name: string;
  path: string;
  /** Makes the field visible if the page hides it at first. */
  open?: (page: Page) => Promise<unknown>;
  field: (page: Page) => Locator;
  /** The field's text without a draft. */
  stored?: string;
  /** Set if the page asks about unsaved changes before it closes. If the user confirms, the draft is discarded. */
  asksFirst?: true;
}

const STORED = 'Count people, not vehicles';
const PILOT = 'Cargo bike pilot';
const NOTES_ON_CONTACT = 'Runs the cargo bike pilot. Ask for the evaluation in September.';

const box = (name?: string) => (page: Page) => page.getByRole('textbox', { name });

async function openNewNote(page: Page): Promise<void> {
  await openTab(page, 'Notes');
  // If there is a draft, the form for the new note is already open, and has replaced the button.
  await button(page, 'New note').or(box('Note title')(page)).first().click();
}

const skipToText = (page: Page) => button(page, 'Go to next question').click();

async function openFeedback(page: Page): Promise<void> {
  await openTab(page, 'Feedback');
  await skipToText(page);
}

/** The fields, in groups. Each group has its own tests, so that the groups run in parallel. */
// prettier-ignore
const DRAFT_FIELDS: Record<string, DraftField[]> = {
  'feed and chats': [
    { name: 'chat', path: `chat/${CHAT_IDS.mayaAndTom}`, field: box('Message') },
    { name: 'post', path: 'modules/6/feed', open: (page) => button(page, "What's on your mind?").click(), field: box("What's on your mind?") },
    { name: 'edited post', path: 'modules/6/feed', open: (page) => choosePostAction(feedPost(page, STORED), 'Edit Post'), field: box("What's on your mind?"), stored: STORED },
    // Keep this row before "comment in the feed", which is about the same post. Otherwise, the reply would start with
    // the comment's draft.
    { name: 'reply', path: 'modules/6/feed/1', open: (page) => page.getByRole('button', { name: /^Replied by/ }).first().click(), field: box('Write a reply...') },
    { name: 'comment in the feed', path: 'modules/6/feed', field: (page) => feedPost(page, 'Standing room').getByRole('textbox') },
    { name: 'comment on a post', path: 'modules/6/feed/2', field: box() },
    // Keep this row last, because the popup stays open on the next pages.
    { name: 'chat in its popup', path: 'people/3', open: (page) => button(page.getByRole('main'), 'Chat').click(), field: box('Message') },
  ],
  'sessions': [
    { name: "session's chat", path: 'modules/2/agenda/session/205', field: box('Say something...') },
    { name: 'question', path: 'qanda/4', open: (page) => button(page, 'Ask A Question').click(), field: box('Type a question') },
    { name: "session's question", path: 'modules/2/agenda/session/203', open: (page) => openTab(page, 'Q&A'), field: box('Write a question') },
    { name: "session's new note", path: 'modules/2/agenda/session/205', open: openNewNote, field: box('Write your notes here') },
    { name: 'note', path: 'note/3', field: box('Write your notes here'), stored: STORED },
    { name: "session's poll", path: 'modules/2/agenda/session/203', open: (page) => openTab(page, 'Poll'), field: (page) => page.locator('pv-text-poll').getByRole('textbox') },
    { name: "session's feedback", path: 'modules/2/agenda/session/203', open: openFeedback, field: box() },
  ],
  'meetings and contacts': [
    { name: 'invitation', path: 'user/meetings', open: (page) => button(page, 'Schedule New Meeting').click(), field: box('Meeting Subject') },
    { name: 'amended meeting', path: 'user/meetings', open: (page) => chooseMeetingAction(page, meetingCards(page, PILOT), 'Edit meeting'), field: box('Meeting Subject'), stored: PILOT },
    { name: "meeting's notes", path: 'user/meetings', open: (page) => button(meetingCards(page, PILOT), 'View meeting').click(), field: box('Notes'), stored: 'Bring the delivery counts for Tide Mill Lane.' },
    { name: 'notes on a contact', path: 'user/business-cards', open: (page) => button(page, 'Notes').first().click(), field: box('Notes for'), stored: NOTES_ON_CONTACT },
    { name: 'message with a card', path: 'people/2', open: (page) => button(page, 'Exchange business cards').click(), field: box('Message') },
    { name: 'business card', path: 'user/business-cards/edit', field: (page) => page.getByRole('group', { name: 'Custom card colour' }).getByRole('textbox'), asksFirst: true },
  ],
  'account, polls and challenges': [
    { name: 'profile', path: 'user/profile', field: box('Write something about yourself'), stored: STORED, asksFirst: true },
    { name: 'name of a device', path: 'user/account', open: (page) => button(page, 'Edit Device').click(), field: box('Device Name'), stored: 'Authenticator app' },
    { name: 'live poll', path: 'live-polling/1', field: box() },
    { name: 'survey', path: 'poll/3', open: skipToText, field: box() },
    { name: "challenge's answer", path: 'challenge/3', field: box('Answer') },
    { name: 'code entry', path: 'modules/10/gamification', open: (page) => button(page, 'Enter Code').click(), field: box('Enter Code') },
  ],
};

const textFor = ({ name }: DraftField) => `Half a ${name}`;

const storedIn = ({ stored = '' }: DraftField) => stored;
const read = (field: Locator) => () =>
  field.evaluate((element: HTMLInputElement) => (element.isContentEditable ? element.textContent : element.value));

async function open(page: Page, draftField: DraftField): Promise<Locator> {
  await openViaEmptyPage(page, draftField.path);
  await draftField.open?.(page);
  return draftField.field(page);
}

async function inEach(
  fields: DraftField[],
  page: Page,
  act: (draftField: DraftField) => Promise<unknown>,
): Promise<void> {
  for (const draftField of fields) {
    await softStep(draftField.name, async () => {
      await act(draftField);
    });
    if (draftField.asksFirst) await page.goto('/demo/404');
  }
  // Closes the last dialog, which would cover the next controls.
  await openViaEmptyPage(page, '404');
}

const typeIn = (fields: DraftField[], page: Page) =>
  inEach(fields, page, async (draftField) => (await open(page, draftField)).fill(textFor(draftField)));

const expectIn = (fields: DraftField[], page: Page, textOf: (draftField: DraftField) => string) =>
  inEach(fields, page, async (draftField) => expect.poll(read(await open(page, draftField))).toBe(textOf(draftField)));

/** Errors that a page logs if it is closed while it loads or renders. The user doesn't notice them. */
const ERRORS_OF_CLOSED_PAGE = [/The script .* failed to load/, /no longer runnable/];

/** Discards the document without firing its events, as phones do with hidden pages, and reloads it. */
async function discardAndReload(page: Page): Promise<void> {
  const devTools = await openCdpSession(page);
  await devTools.send('Emulation.setScriptExecutionDisabled', { value: true });
  await page.reload();
  await devTools.send('Emulation.setScriptExecutionDisabled', { value: false });
  await page.reload();
  await devTools.detach();
}

test.beforeEach(({ demo, sandbox }) => {
  // Hold the requests that save notes on meetings. These notes are saved automatically, which deletes their draft.
  sandbox.traffic.hold('/user_meetings/');
  findByIdOr404(feedPostsOf(demo), 2).text = `<p>${STORED}</p>`;
  findByIdOr404(notesOf(demo), 3).body = STORED;
  personById(demo, CAST.maya.id).about = `<p>${STORED}</p>`;
  addMfaDevice(demo, CAST.maya);
  // Trust Maya's browser, so that her next login needs no security code.
  secondFactorsOf(demo, CAST.maya).trustedSignatures.push('');
  updateLivePollGroup(demo, 1, { object_id: 52 });
  pollResponsesOf(demo).length = 0;
  // Give the session the same feedback questions as the row "survey". The session and the survey must not share drafts.
  findByIdOr404(sessionsOf(demo), 203).survey = POLL_GROUP_IDS.travel;
});

for (const [group, fields] of Object.entries(DRAFT_FIELDS)) {
  test(`drafts are restored after the phone has discarded the page: ${group}`, async ({
    page,
    visit,
    expectedErrors,
  }) => {
    test.slow();
    expectedErrors.push(...ERRORS_OF_CLOSED_PAGE);
    await visit('/demo/404', { as: CAST.maya });
    await inEach(fields, page, async (draftField) => {
      await (await open(page, draftField)).fill(textFor(draftField));
      await discardAndReload(page);
      await draftField.open?.(page);
      await expect.poll(read(draftField.field(page))).toBe(textFor(draftField));
    });
  });

  test(`drafts are deleted at logout: ${group}`, async ({ page, visit }) => {
    test.slow();
    await visit('/demo/404', { as: CAST.maya });
    await typeIn(fields, page);
    await logOut(page);
    await logIn(page, CAST.maya.email);
    await waitForHomePage(page);
    await expectIn(fields, page, storedIn);
  });

  test(`drafts are restored only for their author after the server has ended the login: ${group}`, async ({
    page,
    visit,
    sandbox,
    expectedErrors,
  }) => {
    test.slow();
    expectedErrors.push(...ERRORS_OF_CLOSED_PAGE);
    await visit('/demo/404', { as: CAST.maya });
    await typeIn(fields, page);
    const endLogin = async () => {
      sandbox.logins.revokeAll();
      await navigateInApp(page, '/demo/user/notes');
      await expect(page).toHaveURL('/demo/login');
      await discardAndReload(page);
    };

    await endLogin();
    await logIn(page, CAST.maya.email);
    await expect(page).toHaveURL('/demo/user/notes');
    await expectIn(fields, page, textFor);

    await endLogin();
    await logIn(page, CAST.tom.email);
    await waitForHomePage(page);
    await logOut(page);
    await logIn(page, CAST.maya.email);
    await waitForHomePage(page);
    await expectIn(fields, page, storedIn);
  });
}

test('a message sent with an expired login is kept as a draft until the user has logged in again', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit('/private/chat/1', { as: CAST.maya });
  const message = box('Message')(page);
  await message.fill('Half');
  const scripts = Promise.withResolvers<undefined>();
  await page.route('**/*.js', async (route) => {
    await scripts.promise;
    await route.continue();
  });
  sandbox.logins.revokeAll();
  await message.press('Enter');
  await expect(page.getByText('Your current session has expired.')).toBeVisible();
  await expect(message).toHaveValue('Half');
  await message.pressSequentially(' a thought');
  scripts.resolve(undefined);

  await submitEmail(page, CAST.maya.email);
  await button(page, 'Cancel').click();
  await expect(field(page, 'Email Address')).toBeVisible();
  await page.reload();
  await logIn(page, CAST.maya.email);
  await expect(message).toHaveValue('Half a thought');
});

test('drafts are kept if the phone discards the page while a single sign-on awaits its second factor', async ({
  page,
  visit,
  sandbox,
  expectedErrors,
}) => {
  expectedErrors.push(...ERRORS_OF_CLOSED_PAGE);
  const { key } = addMfaDevice(sandbox.event('sso'), CAST.maya);
  await visit('/sso/chat/1', { as: CAST.maya });
  const message = box('Message')(page);
  await message.fill('Half a thought');
  sandbox.logins.revokeAll();
  await page.reload();

  // Cancel the first attempt, which must not delete the draft either.
  await logInWithSingleSignOn(page, CAST.maya.name);
  await button(page, 'Cancel').click();
  await logInWithSingleSignOn(page, CAST.maya.name);
  await expect(field(page, 'Character 1 of 6')).toBeVisible();
  await discardAndReload(page);
  await typeSecurityCode(page, totp(key, sandbox.now().toMillis()));
  await page.keyboard.press('Enter');
  await expect(message).toHaveValue('Half a thought');
});

test.describe('installed on a phone', () => {
  test.use({ ...PHONE, isMobile: true });

  test('a draft in the installed app is restored after a restart, but not after a logout in the browser', async ({
    page,
    context,
    visit,
  }) => {
    const install = (app: Page) =>
      app.addInitScript(() => Object.defineProperty(navigator, 'standalone', { value: true }));
    const openApp = async () => {
      const app = await context.newPage();
      await install(app);
      await app.goto(`/demo/chat/${CHAT_IDS.mayaAndTom}`);
      return box('Message')(app);
    };
    await install(page);
    await visit(`/demo/chat/${CHAT_IDS.mayaAndTom}`, { as: CAST.maya });
    await box('Message')(page).fill('Half a thought');
    await page.close();
    const message = await openApp();
    await expect(message).toHaveValue('Half a thought');
    await message.page().close();

    const tab = await context.newPage();
    await tab.goto('/demo');
    await logOut(tab);
    await logIn(tab, CAST.maya.email);
    await waitForHomePage(tab);
    const messageAfterwards = await openApp();
    await expect(messageAfterwards.page().getByText('Coffee is on me').first()).toBeVisible();
    await expect(messageAfterwards).toHaveValue('');
  });
});
