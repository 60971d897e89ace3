import type { Page } from '@playwright/test';
import { CHAT_IDS } from '@sandbox/features/chat/records';
import { CAST } from '@sandbox/platform/cast';
import type { Sandbox } from '@sandbox/server';
import { expect, test, waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { logIn, logOut, logInWithSingleSignOn } from '../support/login-steps';
import { meetingCards, chooseMeetingAction, MEETINGS_PATH } from '../support/meeting-steps';
import { openViaEmptyPage, waitForHomePage } from '../support/navigation';
import { openTab } from '../support/tabs';

interface PendingWrite {
  name: string;
  path: string;
  /** Makes two changes. The app must not send the second one before it has received the response to the first. */
  write: (page: Page) => Promise<unknown>;
  request: RegExp;
  /** Expects that the device's next user sees neither of the two changes. */
  expectNoTrace: (page: Page) => Promise<unknown>;
}

const textbox = (page: Page, name: string) => page.getByRole('textbox', { name });
const notes = (page: Page) => page.getByRole('tabpanel').getByRole('listitem');

const PENDING_WRITES: PendingWrite[] = [
  {
    name: "a session's note",
    path: 'modules/2/agenda/session/203',
    async write(page) {
      for (const text of ['Planters', 'Planters and paint']) {
        await openTab(page, 'Notes');
        await notes(page).or(textbox(page, 'Write your notes here')).first().click();
        await textbox(page, 'Write your notes here').fill(text);
        // Closing the form saves the note.
        await openTab(page, 'Q&A');
      }
    },
    request: /PATCH .*\/me\/notes\//,
    async expectNoTrace(page) {
      await openTab(page, 'Notes');
      await expect(button(page, 'New note')).toBeVisible();
      await expect(notes(page)).toHaveCount(0);
    },
  },
  {
    name: "a meeting's notes",
    path: 'user/meetings',
    async write(page) {
      for (const text of ['Bring chalk', 'Bring chalk and tape']) {
        await button(meetingCards(page, 'Cargo bike pilot'), 'View meeting').click();
        await textbox(page, 'Notes').fill(text);
        // Closing the meeting saves the notes.
        await button(page.locator('pv-meeting-detail'), 'Close').click();
      }
    },
    request: /user_meetings/,
    async expectNoTrace(page) {
      await expect(page.getByText('Create a new meeting')).toBeVisible();
      await expect(page.getByText('Bring chalk')).toHaveCount(0);
    },
  },
  {
    name: 'a chat message',
    path: `chat/${CHAT_IDS.mayaAndPriya}`,
    async write(page) {
      for (const text of ['Under way', 'Still waiting']) {
        await textbox(page, 'Message').fill(text);
        await textbox(page, 'Message').press('Enter');
      }
    },
    request: /POST .*\/messages\//,
    async expectNoTrace(page) {
      await openViaEmptyPage(page, 'user/chat');
      await expect(page.getByRole('main').getByRole('listitem')).toHaveCount(2);
      await expect(page.getByText(/Under way|Still waiting/)).toHaveCount(0);
    },
  },
  {
    name: "a poll's answer",
    path: 'live-polling/1',
    async write(page) {
      for (const answer of ['Free buses', 'Wider pavements']) {
        await openViaEmptyPage(page, 'live-polling/1');
        await button(page, answer).click();
        await button(page, 'Submit').click();
      }
    },
    request: /POST .*\/submit\//,
    async expectNoTrace(page) {
      await expect(button(page, 'Free buses')).toHaveAttribute('aria-pressed', 'false');
      await expect(button(page, 'Wider pavements')).toHaveAttribute('aria-pressed', 'false');
    },
  },
];

for (const { name, path, write, request, expectNoTrace } of PENDING_WRITES) {
  test(`${name}: a second change that waits for the first isn’t sent after another person has logged in`, async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit(`/demo/${path}`, { as: CAST.maya });
    const release = sandbox.traffic.hold(request);
    await write(page);
    await expect.poll(() => sandbox.traffic.requests(request)).toHaveLength(1);

    await logOut(page);
    await logIn(page, CAST.tom.email);
    await waitForHomePage(page);
    release();
    await expect.poll(() => sandbox.traffic.requests(request)[0]?.status).toBeDefined();
    await openViaEmptyPage(page, path);
    await expectNoTrace(page);
    expect(sandbox.traffic.requests(request)).toHaveLength(1);
  });
}

test('a pending edit of a meeting doesn’t disable the meeting form for the next user', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(MEETINGS_PATH, { as: CAST.maya });
  await chooseMeetingAction(page, meetingCards(page, 'Cargo bike pilot'), 'Edit meeting');
  sandbox.traffic.hold('GET /api/apps/demo/mbookings/meeting/');
  await button(page, 'Send Invitation').click();
  await expect(button(page, 'Send Invitation')).toHaveAttribute('aria-busy', 'true');

  await logOut(page);
  await logIn(page, CAST.tom.email);
  await waitForHomePage(page);
  await openViaEmptyPage(page, 'user/meetings');
  await expect(button(page, 'Send Invitation')).toHaveAttribute('aria-busy', 'false');
});

const MAYAS_PAGE = `/demo/chat/${CHAT_IDS.mayaAndPriya}`;

const WAYS_BACK_TO_LOGIN: Record<string, (page: Page, sandbox: Sandbox) => Promise<unknown>> = {
  'a logout and Back': async (page) => {
    await logOut(page);
    await expect(field(page, 'Email Address')).toBeVisible();
    await page.goBack();
  },
  'the server has ended the login': (page, { logins }) => {
    logins.revokeAll();
    return page.reload();
  },
  'a logout in another tab while this page was closed': async (page) => {
    await page.goto('about:blank');
    const other = await page.context().newPage();
    await other.goto('/demo');
    await waitForHomePage(other);
    await logOut(other);
    await expect(other).toHaveURL('/demo/login');
    await other.close();
    await page.goBack();
  },
};

for (const [name, returnToLogin] of Object.entries(WAYS_BACK_TO_LOGIN)) {
  test(`after ${name}, only the same user’s next login reopens the page`, async ({ page, visit, sandbox }) => {
    await visit(MAYAS_PAGE, { as: CAST.maya });
    for (const { email, opensPage } of [
      { email: CAST.maya.email, opensPage: true },
      { email: CAST.tom.email, opensPage: false },
    ]) {
      await expect(textbox(page, 'Message')).toBeVisible();
      await returnToLogin(page, sandbox);
      await expect(page).toHaveURL('/demo/login');
      await logIn(page, email);
      if (opensPage) await expect(page).toHaveURL(MAYAS_PAGE);
      else await waitForHomePage(page);
    }
  });
}

const LINKED_PATH = '/private/user/notes';

const WAYS_TO_A_LINK: Record<string, (page: Page, sandbox: Sandbox) => Promise<Page>> = {
  'in the same tab': async (page) => {
    await page.goto(LINKED_PATH);
    return page;
  },
  'in a new tab that is reloaded while it starts': async (page, { traffic }) => {
    const mail = await page.context().newPage();
    const release = traffic.hold('/refresh-token/');
    await mail.goto(LINKED_PATH);
    await expect.poll(() => traffic.requests('/refresh-token/')).toHaveLength(1);
    await mail.reload();
    release();
    return mail;
  },
};

for (const [way, open] of Object.entries(WAYS_TO_A_LINK)) {
  test(`after another user’s login has ended, a link ${way} opens its page for the next user`, async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit('/private', { as: CAST.tom });
    await waitForHomePage(page);
    sandbox.logins.revokeAll();
    const openedPage = await open(page, sandbox);
    await logIn(openedPage, CAST.maya.email);
    await expect(openedPage).toHaveURL(LINKED_PATH);
  });
}

test('a single sign-on that got no response isn’t completed after another user has logged in', async ({
  page,
  visit,
  sandbox,
}) => {
  const { maya, tom } = CAST;
  const endFault = sandbox.traffic.fail('/exchange-token/', { status: 0 });
  const loseLogin = async () => {
    await visit('/sso');
    await logInWithSingleSignOn(page, maya.name);
    await expect(field(page, 'Email Address')).toBeVisible();
  };
  const expectTom = async () => {
    await waitForHomePage(page);
    await button(page, 'Profile').click();
    await expect(page.getByText(tom.name)).toBeVisible();
    await button(page, 'Logout').click();
    await page.reload();
    await expect(field(page, 'Email Address')).toBeVisible();
  };
  await loseLogin();
  await logIn(page, tom.email);
  await expectTom();

  await loseLogin();
  endFault();
  const secondTab = await page.context().newPage();
  await secondTab.goto('/sso');
  await logIn(secondTab, tom.email);
  await waitForHomePage(secondTab);
  await expectTom();
});

test('a login doesn’t open an attendees’ page that the visitor had requested before opening another page', async ({
  page,
  visit,
}) => {
  await visit(MAYAS_PAGE);
  await expect(page).toHaveURL('/demo/login');
  await page.getByRole('link', { name: 'Agenda' }).click();
  await expect(page).toHaveURL(/agenda/);
  await button(page, 'Log In').click();
  await button(page, 'Login').click();
  await logIn(page, CAST.tom.email);
  await waitForHomePage(page);
});

test('a logout in one tab also logs out the other tabs, for each user in turn', async ({
  page,
  context,
  visit,
  sandbox,
  demo,
}) => {
  await visit(`/demo/chat/${CHAT_IDS.mayaAndPriya}`, { as: CAST.maya });
  await waitForSubscribers(demo);
  const secondTab = await context.newPage();
  await secondTab.goto(`${sandbox.origin}/demo`);
  await waitForHomePage(secondTab);
  await logOut(secondTab);
  await expect(page).toHaveURL('/demo/login');

  await logIn(secondTab, CAST.tom.email);
  await waitForHomePage(secondTab);
  await waitForHomePage(page);
  await logOut(page);
  await expect(secondTab).toHaveURL('/demo/login');
  await logIn(secondTab, CAST.priya.email);
  await waitForHomePage(secondTab);
  await waitForHomePage(page);
  await button(page, 'Profile').click();
  await expect(button(page, 'Logout')).toBeVisible();
});

test('a logout ends the login for the portal and its events, also for the next user', async ({ page, visit }) => {
  await visit('/portal', { as: CAST.maya });
  await button(page, 'Horizon Cities Summit').click();
  await waitForHomePage(page);
  await button(page, 'Back to Horizon Events').click();
  await expect(page).toHaveURL(/\/portal\/list$/);
  await logOut(page);
  await expect(page).toHaveURL('/portal/login');
  await visit('/demo');
  await waitForHomePage(page);
  await expect(button(page, 'Log In')).toBeVisible();

  await visit('/portal/login');
  await logIn(page, CAST.tom.email);
  await button(page, 'Mayors’ Round Table').click();
  await expect(page).toHaveURL('/private/modules/1/html');
  await logOut(page);
  await button(page, 'Back to Portal').click();
  await expect(page).toHaveURL(/\/portal\/list$/);
  await expect(button(page, 'Log In')).toBeVisible();
});
