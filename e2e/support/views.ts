import type { Page } from '@playwright/test';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { sendAlert } from '@sandbox/features/alerts/records';
import { issueOneTimeToken } from '@sandbox/features/login/one-time-tokens';
import { POLL_GROUP_IDS } from '@sandbox/features/polls/questions';
import { startVideoCall } from '@sandbox/features/video-calls/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST, PASSWORD } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { personById } from '@sandbox/platform/people';
import { inBothLanguages } from './demo-page-steps';
import { NARROWEST_VIEWPORT, waitForSubscribers } from './journey';
import { navigateInApp, notFoundPage } from './navigation';

/** The English name of a button to tap, or a function that does anything else. */
type Step = string | ((page: Page, demo: SandboxEvent) => unknown);

/** A tab, dialog, menu or login screen that has no URL of its own. */
export interface View {
  name: string;
  path: string;
  steps?: Step[];
  /** The selector of an element that is visible once the view has opened. By default, a dialog. */
  shows?: string;
  /**
   * Set to show the cookie banner, as on a first visit. Works only for the first view in an array, because the browser
   * then remembers that the banner was dismissed.
   */
  firstTime?: true;
  /** Set if the view stays open when another page opens, or if the browser's Back button first closes the view. */
  staysOpen?: true;
}

const SESSION = '/demo/modules/2/agenda/session/203';
const AGENDA = '/demo/modules/2/agenda/list';
const FEED = '/demo/modules/6/feed';
const MEETINGS = '/demo/user/meetings';
const CARDS = '/demo/user/business-cards';
const ACCOUNT = '/demo/user/account';
const CODE_CELLS = 'pv-segmented-input';

const locateByName = (page: Page, role: 'button' | 'tab' | 'group' | 'textbox', text: string) =>
  inBothLanguages(text)
    .map((name) => page.getByRole(role, { name, exact: role === 'button' }))
    .reduce((either, locator) => either.or(locator))
    .first();
const tab = (name: string) => (page: Page) => locateByName(page, 'tab', name).click();
const setting = (name: string) => (page: Page) => locateByName(page, 'group', name).getByRole('button').click();
const tap = (selector: string) => (page: Page) => page.locator(selector).filter({ visible: true }).first().click();
const enter = (label: string, text: string) => async (page: Page) => {
  const field = locateByName(page, 'textbox', label);
  await field.fill(text);
  await field.press('Enter');
};
const LOG_IN = [enter('Email Address', CAST.maya.email), enter('Password', PASSWORD)];

const openTimePicker: Step = async (page) => {
  const form = page.locator('pv-meeting-form');
  await form.getByRole('combobox').first().selectOption('Roof Terrace');
  await form.locator('[type=date]').first().fill('2026-06-10');
  await form.locator('pv-field-button').getByRole('button').click();
};
const waitUntilSubscribed: Step = async (page, demo) => {
  await notFoundPage(page).waitFor();
  await waitForSubscribers(demo, { person: CAST.maya });
};
const startCall: Step = (_, demo) =>
  startVideoCall(demo, personById(demo, CAST.tom.id), personById(demo, CAST.maya.id));
const sendPopupAlert: Step = (_, demo) =>
  sendAlert(demo, {
    title: 'Closing dinner',
    description_short: 'Please choose by noon.',
    alert_type: 'popup',
    embedded_survey_id: POLL_GROUP_IDS.dinner,
  });
const followVerificationLink: Step = async (page, demo) => {
  await notFoundPage(page).waitFor();
  await navigateInApp(page, `/demo/verify/${issueOneTimeToken(demo, personById(demo, CAST.maya.id), 'verify')}`);
};
const choosePicture: Step = async (page) => {
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    locateByName(page, 'button', 'Replace').click(),
  ]);
  await chooser.setFiles({ name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() });
};
const typeInChat = (text: string) => (page: Page) => page.locator('pv-chat-tab-input textarea').pressSequentially(text);

/** Runs the steps in a wide window, because the chat popup opens only there. Then makes the window narrow again. */
const inWideWindow =
  (...steps: Step[]): Step =>
  async (page, demo) => {
    await page.setViewportSize({ ...NARROWEST_VIEWPORT, width: 1024 });
    try {
      await openView(page, demo, { steps });
      await page.locator('pv-chat-popup > section').waitFor();
    } finally {
      await page.setViewportSize(NARROWEST_VIEWPORT);
    }
  };

/**
 * Opens a session, and moves the clock on until shortly before the session ends. The `planned` sessions come next on
 * Maya's personal agenda.
 */
const attendSession =
  (planned: number[]): Step =>
  async (page, demo) => {
    await waitUntilSubscribed(page, demo);
    // An earlier view may have moved the browser's clock ahead of the sandbox's.
    const now = await page.evaluate(() => Date.now());
    const inMinutes = (minutes: number) => new Date(now + minutes * 60_000).toISOString();
    findByIdOr404(sessionsOf(demo), 204).end = inMinutes(3);
    for (const id of planned) findByIdOr404(sessionsOf(demo), id).start = inMinutes(30);
    personById(demo, CAST.maya.id).personal_agenda = planned;
    await navigateInApp(page, '/demo/modules/2/agenda/session/204');
    await locateByName(page, 'tab', 'Chat').waitFor();
    await page.clock.fastForward('02:30');
  };

// prettier-ignore
export const ATTENDEE_VIEWS: Record<string, View[]> = {
  'agenda, sessions, posters and the feed': [
    { name: "agenda's calendar", path: AGENDA, steps: ['View Calendar'], shows: 'pv-calendar-card' },
    { name: "agenda's filter", path: `${AGENDA}?tracksOpen=true` },
    { name: 'personal calendar', path: '/demo/user/personal-agenda', steps: ['View Calendar'], shows: 'pv-calendar-card' },
    { name: "session's chat", path: SESSION, steps: [tab('Chat')], shows: 'pv-chat-tab-input' },
    { name: "chat's emoji picker", path: SESSION, steps: [tab('Chat'), tap('pv-chat-tab-input button')], shows: 'emoji-picker .tabpanel [role=menuitem]' },
    { name: "session's questions", path: SESSION, steps: [tab('Q&A')], shows: 'pv-qanda-panel-footer' },
    { name: "session's poll", path: SESSION, steps: [tab('Poll')], shows: 'text=Free buses' },
    { name: "session's feedback", path: SESSION, steps: [tab('Feedback')], shows: 'text=How would you rate this session?' },
    { name: "session's note", path: SESSION, steps: [tab('Notes'), 'New note'], shows: 'pv-note-fields' },
    { name: 'question form', path: '/demo/qanda/1', steps: ['Ask A Question'] },
    { name: 'poster filter', path: '/demo/modules/14/abstracts', steps: ['Show filter dialog'] },
    { name: "poster's feedback", path: '/demo/modules/14/abstracts/1', steps: [tab('Feedback')], shows: 'text=How useful is this work' },
    { name: 'form for a found code', path: '/demo/modules/10/gamification', steps: ['Enter Code'] },
    { name: "new post's editor", path: FEED, steps: ["What's on your mind?"], shows: 'pv-rich-text-editor [contenteditable]' },
    { name: "post's picture", path: `${FEED}/1`, steps: ['Picture'] },
    { name: 'report of a post', path: FEED, steps: ['Open actions for this post', 'Report this post'], shows: 'pv-activity-feed-report-menu' },
  ],
  'meetings and the account': [
    { name: 'meeting requests', path: `${MEETINGS}?initialTab=requests`, shows: 'main article' },
    { name: 'availability', path: `${MEETINGS}?initialTab=availability`, shows: 'pv-meeting-time-picker' },
    { name: "meeting's details", path: MEETINGS, steps: ['View meeting'], shows: 'pv-meeting-detail', staysOpen: true },
    { name: 'invitation to a meeting', path: '/demo/people/2', steps: ['Meeting'], shows: 'pv-meeting-form form' },
    { name: "invitation's time picker", path: '/demo/people/2', steps: ['Meeting', openTimePicker], shows: 'pv-time-picker-dialog >> text=10:20' },
    { name: 'exchange of business cards', path: '/demo/people/2', steps: ['Exchange business cards'] },
    { name: "contact's notes", path: CARDS, steps: ['Notes'] },
    { name: "business cards' scanner", path: CARDS, steps: ['Scan', 'Open Scanner'] },
    { name: 'privacy settings', path: ACCOUNT, steps: [setting('Change your privacy settings')] },
    { name: 'notification settings', path: ACCOUNT, steps: [setting('Change your notification settings')] },
    { name: "new authenticator's QR code", path: ACCOUNT, steps: ['Add Device'], shows: 'pv-mfa-qr-display' },
    { name: "new authenticator's first code", path: ACCOUNT, steps: ['Add Device', 'Enter code'], shows: CODE_CELLS },
    { name: 'password prompt', path: ACCOUNT, steps: ['Request'] },
    { name: 'main menu', path: '/demo/404', steps: ['Navigation Menu'], shows: 'text=Social Media' },
    { name: 'user menu', path: '/demo/404', steps: ['Profile'], shows: '.pv-sidebar-right-log-out' },
    { name: 'language selection', path: '/demo/404', steps: ['Profile', 'Change Language'] },
    { name: 'cookie choices', path: '/demo/404', steps: ['Profile', 'Cookie Consent'], shows: 'pv-cookie-customisation-banner [role=switch]' },
    { name: 'cookie notice', path: '/demo/404', steps: ['Profile', 'Cookie Consent', 'Learn more about how we use cookies.'] },
    { name: 'incoming call', path: '/demo/404', steps: [waitUntilSubscribed, startCall] },
    // Keep this view last, because the alert opens again on every page until the user has read it.
    { name: 'popup alert', path: '/demo/404', steps: [waitUntilSubscribed, sendPopupAlert], shows: 'text=Harbour fish stew' },
  ],
  'pickers, popovers and prompts': [
    { name: 'picture cropper', path: '/demo/user/profile', steps: [choosePicture], shows: 'image-cropper .ngx-ic-cropper' },
    { name: 'colour picker', path: `${CARDS}/edit`, steps: [tap('pv-color-picker button')], shows: 'pv-color-palette' },
    { name: "person's website", path: '/demo/people/2', steps: ['Website'], shows: 'pv-action-popover' },
    { name: "post's author", path: FEED, steps: [tap('.post__author')], shows: 'pv-person-popover' },
    { name: "post's menu", path: FEED, steps: ['Open actions for this post'], shows: 'pv-popover-menu' },
    { name: "meeting's menu", path: MEETINGS, steps: ['Open context menu'], shows: 'pv-popover-menu' },
    { name: "meeting's participants", path: `${MEETINGS}?initialTab=requests`, steps: [tap('.meeting-card__participants')], shows: 'pv-list-popover' },
    { name: 'mention of a person in a chat', path: SESSION, steps: [tab('Chat'), typeInChat('@')], shows: 'pv-tagging-list pv-person-name' },
    { name: "message's menu", path: SESSION, steps: [tab('Chat'), typeInChat('Hello\n'), 'Options'], shows: 'pv-chat-tab-message-popover' },
    { name: "audio player's volume", path: '/demo/modules/14/abstracts/1', steps: ['Play', 'Volume'], shows: 'pv-volume-popover' },
    { name: "chat popup's list", path: '/demo/404', steps: [inWideWindow('Chat')], shows: 'pv-chat-popup >> text=Coffee is on me', staysOpen: true },
    { name: "chat popup's conversation", path: '/demo/people/2', steps: [inWideWindow(tap('main .pv-chat button'))], shows: 'pv-chat-popup >> text=Good to meet you', staysOpen: true },
    { name: 'offer of the next session', path: '/demo/404', steps: [attendSession([205])], shows: 'pv-now-next-single-dialog' },
    { name: 'offer of several next sessions', path: '/demo/404', steps: [attendSession([205, 209])], shows: 'pv-now-next-multi-dialog' },
  ],
};

// prettier-ignore
export const VISITOR_VIEWS: View[] = [
  { name: 'cookie banner', path: '/demo/404', firstTime: true, shows: 'pv-cookie-banner button' },
  { name: 'passcode form', path: '/passcode', shows: 'pv-login-form input' },
  { name: 'single sign-on', path: '/sso', shows: 'pv-login-identity-providers' },
  { name: 'registration form', path: '/private', steps: [enter('Email Address', 'ines@example.com')], shows: '[autocomplete=family-name]' },
  { name: "login with an authenticator's QR code", path: '/mfa', steps: LOG_IN, shows: 'pv-mfa-qr-display' },
  { name: 'login with an e-mailed code', path: '/mfa-email', steps: [...LOG_IN, 'Email me a code'], shows: CODE_CELLS },
  { name: 'message after an e-mail address was verified', path: '/demo/404', steps: [followVerificationLink] },
  { name: 'terms', path: '/demo/404', steps: ['Navigation Menu', 'Terms & Conditions'], shows: 'text=What we keep' },
  { name: '"More" in the tab bar', path: '/tabs/404', steps: ['More'], shows: 'pv-tabbar-more' },
];

export async function openView(page: Page, demo: SandboxEvent, { steps = [] }: Pick<View, 'steps'>): Promise<void> {
  for (const step of steps)
    await (typeof step === 'string' ? locateByName(page, 'button', step).click() : step(page, demo));
}
