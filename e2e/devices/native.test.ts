import type { Page } from '@playwright/test';
import { feedPostsOf } from '@sandbox/features/activity-feed/records';
import { CHAT_IDS } from '@sandbox/features/chat/records';
import { iframeModulesOf } from '@sandbox/features/iframe/records';
import { issueOneTimeToken } from '@sandbox/features/login/one-time-tokens';
import { startVideoCall } from '@sandbox/features/video-calls/records';
import { CAST } from '@sandbox/platform/cast';
import { personById } from '@sandbox/platform/people';
import { settingsOf } from '@sandbox/platform/settings';
import { waitForAnimations } from '../support/automatic-checks';
import { hideTabBriefly } from '../support/clock';
import { FEED_PATH } from '../support/feed-steps';
import { waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { lastMailedLinkOrCode, logIn, logOut, typeSecurityCode } from '../support/login-steps';
import { expect, throwPluginError, test } from '../support/native';
import { navigateInApp, waitForHomePage } from '../support/navigation';
import { expectPlaying } from '../support/player';

const { maya, tom } = CAST;
const CHAT = `/demo/chat/${CHAT_IDS.mayaAndTom}`;
const message = (page: Page) => page.getByRole('textbox', { name: 'Message' });

test("Android's Back button closes a dialog or menu, then the page, and on the first page the app", async ({
  page,
  visit,
  phone,
}) => {
  await visit('/demo', { as: maya });
  await waitForHomePage(page);
  await button(page, 'Profile').click();
  await button(page, 'Edit Profile').click();
  await page.getByRole('textbox', { name: 'First Name' }).fill('May');

  const question = page.getByRole('alertdialog', { name: 'Unsaved Changes' });
  await phone.pressBack(page);
  await expect(question).toBeVisible();
  await phone.pressBack(page);
  await expect(question).toHaveCount(0);
  await expect(page).toHaveURL('/demo/user/profile');
  await phone.pressBack(page);
  await button(page, 'Confirm').click();
  await waitForHomePage(page);

  const menu = page.locator('ion-menu.show-menu');
  await button(page, 'Navigation Menu').click();
  await expect(menu).toBeVisible();
  await waitForAnimations(page);
  await phone.pressBack(page);
  await expect(menu).toHaveCount(0);
  expect(phone.callsTo('App.minimizeApp')).toEqual([]);
  await phone.pressBack(page);
  await expect.poll(() => phone.callsTo('App.minimizeApp')).toHaveLength(1);
});

test("Android's Back button ends a video's full screen, and the page stays open", async ({ page, visit, phone }) => {
  await visit('/demo/modules/2/agenda/session/203', { as: maya });
  await expectPlaying(page);
  const isFull = () => page.evaluate(() => !!document.fullscreenElement);
  await page.getByRole('button', { name: /full ?screen/i }).click({ force: true });
  await expect.poll(isFull).toBe(true);
  await phone.pressBack(page);
  await expect.poll(isFull).toBe(false);
  expect(phone.callsTo('App.minimizeApp')).toEqual([]);
  // Wait until the player's tooltip has faded out. The final accessibility check would report it, because its text
  // isn't part of the button's accessible name.
  await page.getByRole('heading', { level: 1 }).click();
  await expect(page.locator('media-fullscreen-button media-tooltip')).toHaveCSS('opacity', '0');
});

test('a draft is restored after the app has restarted, but not after a logout', async ({ page, visit, phone }) => {
  await visit(CHAT, { as: maya });
  await message(page).fill('Half a thought');
  const next = await phone.restartApp(page);
  await waitForHomePage(next);
  await navigateInApp(next, CHAT);
  await expect(message(next)).toHaveValue('Half a thought');

  await logOut(next);
  await logIn(next, maya.email);
  await waitForHomePage(next);
  await navigateInApp(next, CHAT);
  await expect(message(next)).toHaveValue('');
});

test('a login survives the loss of the web view’s storage, but no restart restores it after a logout', async ({
  page,
  visit,
  phone,
  sandbox,
  demo,
}) => {
  Object.assign(settingsOf(demo), { privacy: 'private', mfa_security: 'email' });
  await visit('/');
  await logIn(page, maya.email);
  await button(page, 'Email me a code').click();
  await expect(field(page, 'Character 1 of 6')).toBeVisible();
  await typeSecurityCode(page, lastMailedLinkOrCode(sandbox));
  await button(page, 'Next').click();
  await waitForHomePage(page);
  await expect.poll(() => phone.callsTo('Preferences.set').map(({ key }) => key)).toContain('demo-otp-signature');

  await page.evaluate(() => localStorage.clear());
  const second = await phone.restartApp(page);
  await expect(button(second, 'Profile')).toBeVisible();

  // The phone never finishes deleting the stored credentials, as if the app were closed too early.
  phone.pluginHandlers['Preferences.remove'] = () => new Promise(() => undefined);
  await logOut(second);
  const third = await phone.restartApp(second);
  await expect(field(third, 'Email Address')).toBeVisible();

  phone.pluginHandlers['Preferences.get'] = () => new Promise(() => undefined);
  await third.evaluate(() => localStorage.clear());
  const fourth = await phone.restartApp(third);
  await expect(field(fourth, 'Email Address')).toBeVisible();
});

test('cancelling a picker or the share sheet shows no error, and a selected video is uploaded', async ({
  page,
  visit,
  phone,
  demo,
}) => {
  const cancelled = (code: string) => () => throwPluginError('The process was cancelled.', code);
  phone.pluginHandlers['Camera.takePhoto'] = cancelled('OS-PLUG-CAMR-0006');
  phone.pluginHandlers['Camera.chooseFromGallery'] = cancelled('OS-PLUG-CAMR-0020');
  phone.pluginHandlers['Share.share'] = () => throwPluginError('Share canceled');
  phone.pluginHandlers['FilePicker.pickVideos'] = () => throwPluginError('pickFiles canceled.');
  const failure = page.getByText(/Something went wrong|there was an error/);

  await visit('/demo/user/profile', { as: maya });
  const picker = page.locator('pv-image-upload-picker');
  for (const source of ['Take Photo', 'Photo Library']) {
    await button(page, 'Replace').click();
    await button(page, source).click();
    await expect(page.locator('ion-action-sheet')).toHaveCount(0);
    await expect(picker.getByRole('img')).toHaveAttribute('src', /portrait/);
    await expect(failure).toHaveCount(0);
  }

  await navigateInApp(page, '/demo/user/business-cards');
  await button(page, 'Download card').first().click();
  await expect.poll(() => phone.callsTo('Share.share')).toHaveLength(1);
  await expect(failure).toHaveCount(0);

  await navigateInApp(page, FEED_PATH);
  const dialog = page.locator('ion-modal');
  await button(page, "What's on your mind?").click();
  await button(dialog, 'Add Video').click();
  await expect.poll(() => phone.callsTo('FilePicker.pickVideos')).toEqual([{ limit: 1 }]);
  const webPath = phone.addFile('harbour.mp4', Buffer.alloc(2 ** 20), 'video/mp4');
  const file = { name: 'harbour.mp4', mimeType: 'video/mp4', size: 2 ** 20, webPath };
  phone.pluginHandlers['FilePicker.pickVideos'] = () => ({ files: [file] });
  await button(dialog, 'Add Video').click();
  await expect(page.getByText(/^Video uploaded successfully/)).toBeVisible();
  await page.getByRole('textbox', { name: "What's on your mind?" }).fill('Seen from the ferry');
  await button(dialog, 'Post').click();
  await expect.poll(() => feedPostsOf(demo)[0]).toMatchObject({ video: expect.any(Number) });
});

test('accepting a call opens its URL outside the app, and a light toolbar gets dark status icons', async ({
  page,
  visit,
  phone,
  demo,
}) => {
  Object.assign(settingsOf(demo).theme, { primary_color: '#fefefe', text_on_primary_color: '#111111' });
  await visit('/demo', { as: maya });
  await expect.poll(() => phone.callsTo('StatusBar.setBackgroundColor').at(-1)).toEqual({ color: '#FEFEFE' });
  await expect.poll(() => phone.callsTo('StatusBar.setStyle').at(-1)).toEqual({ style: 'LIGHT' });

  await waitForSubscribers(demo, { person: maya });
  const { video_call_link } = startVideoCall(demo, personById(demo, tom.id), personById(demo, maya.id));
  await button(page, 'Accept').click();
  await expect.poll(() => phone.openedUrls).toEqual([video_call_link]);
});

test("an organiser's iframe with an http: URL is loaded over HTTPS", async ({ page, visit, demo, context }) => {
  await context.route(/travel\.example/, (route) => route.fulfill({ contentType: 'text/html', body: 'Plan a trip' }));
  iframeModulesOf(demo).forEach((module) => (module.iframe_url = 'http://travel.example/'));
  await visit('/demo/modules/20/iframe', { as: maya });
  await expect(page.frameLocator('main iframe').getByText('Plan a trip')).toBeVisible();
});

test('the status bar changes its colours when the user opens an event, and when they return from it', async ({
  page,
  visit,
  phone,
  demo,
}) => {
  const bar = () => ['BackgroundColor', 'Style'].map((part) => phone.callsTo(`StatusBar.set${part}`).at(-1));
  phone.pluginHandlers['App.getInfo'] = () => ({
    name: 'Events',
    id: 'com.pelvaro.container',
    build: '1',
    version: '1.0.0',
  });
  settingsOf(demo).privacy = 'private';
  await visit('/');
  await expect.poll(bar).toEqual([{ color: '#2E344C' }, { style: 'DARK' }]);
  await page.getByRole('textbox', { name: 'Enter Event Code' }).fill('demo');
  await button(page, 'Enter').click();
  await expect.poll(bar).toEqual([{ color: '#F4F5F9' }, { style: 'LIGHT' }]);
  await button(page, 'Back to Portal').click();
  await expect.poll(bar).toEqual([{ color: '#2E344C' }, { style: 'DARK' }]);
});

test('single sign-on in the in-app browser logs the user in, also after a failed first attempt', async ({
  page,
  visit,
  phone,
  sandbox,
}) => {
  phone.pluginHandlers['InAppBrowser.close'] = () => phone.fire('InAppBrowser.browserClosed', {});
  await visit('/sso');
  const signIn = page.getByRole('group', { name: 'Login with Partner Pass' }).getByRole('button', { name: 'Sign In' });
  await signIn.click();
  await expect.poll(() => phone.callsTo('InAppBrowser.openInWebView')).toHaveLength(1);
  const event = sandbox.event('sso');
  const completeSignOn = async () => {
    const token = issueOneTimeToken(event, personById(event, maya.id), 'sso');
    await phone.fire('InAppBrowser.browserPageNavigationCompleted', { url: `${sandbox.origin}/sso?token=${token}` });
  };

  const release = sandbox.traffic.hold('/auth/exchange-token/');
  sandbox.traffic.fail('/auth/exchange-token/', { times: 1 });
  await completeSignOn();
  await expect(signIn).toHaveCount(0);
  release();
  await signIn.click();
  await expect.poll(() => phone.callsTo('InAppBrowser.openInWebView')).toHaveLength(2);
  await completeSignOn();
  await expect(button(page, 'Profile')).toBeVisible();
});

const fontSize = (page: Page) => page.evaluate(() => getComputedStyle(document.documentElement).fontSize);

test('the app uses the text size that the user has set on the phone', async ({ page, visit, phone }) => {
  phone.pluginHandlers['TextZoom.getPreferred'] = () => ({ value: 1.5 });
  await visit('/demo', { as: maya });
  await expect.poll(() => fontSize(page)).toBe('24px');
  expect(phone.callsTo('TextZoom.set')).toEqual([{ value: 1 }]);

  for (const [value, size] of [
    [3.1, '32px'],
    [0.75, '12px'],
  ]) {
    phone.pluginHandlers['TextZoom.getPreferred'] = () => ({ value });
    await hideTabBriefly(page);
    await expect.poll(() => fontSize(page)).toBe(size);
  }
});

test.describe('on an iPhone', () => {
  test.use({ platform: 'ios' });

  test('the first start asks for the permission to track only after the user has answered the push prompt', async ({
    page,
    visit,
    phone,
    demo,
  }) => {
    settingsOf(demo).os_app = 'push-app';
    const pushPermission = Promise.withResolvers<object>();
    const pushRequested = Promise.withResolvers<undefined>();
    phone.pluginHandlers['OneSignalCapacitor.requestPermission'] = () => {
      pushRequested.resolve(undefined);
      return pushPermission.promise;
    };
    phone.pluginHandlers['AppTrackingTransparency.getStatus'] = async () => {
      await pushRequested.promise;
      return { status: 'notDetermined' };
    };
    phone.pluginHandlers['AppTrackingTransparency.requestPermission'] = () => ({ status: 'authorized' });
    await visit('/demo', { firstTime: true, as: maya });
    await waitForHomePage(page);
    await expect.poll(() => phone.callsTo('AppTrackingTransparency.getStatus')).toHaveLength(1);
    expect(phone.callsTo('AppTrackingTransparency.requestPermission')).toEqual([]);

    pushPermission.resolve({ permission: true });
    const consent = () => page.evaluate(() => localStorage.getItem('demo-cookie-preferences'));
    await expect.poll(consent).toMatch(/"allow_analytics":true/);
  });

  test('the text never gets so small that the iPhone zooms into fields', async ({ page, visit, phone }) => {
    phone.pluginHandlers['TextZoom.getPreferred'] = () => ({ value: 1.5 });
    await visit('/demo', { as: maya });
    await expect.poll(() => fontSize(page)).toBe('24px');
    phone.pluginHandlers['TextZoom.getPreferred'] = () => ({ value: 0.75 });
    await hideTabBriefly(page);
    await expect.poll(() => fontSize(page)).toBe('16px');
  });

  test('a PDF is shown, and its pages can be turned', async ({ page, visit }) => {
    await visit('/demo/modules/14/abstracts/1', { as: maya, storage: { 'experimental-mode': 'on' } });
    await expect(page.getByRole('group', { name: 'Page 1' }).locator('canvas')).toBeVisible();
    await button(page, 'Next page').click();
    await expect(page.getByText('2 / 2')).toBeVisible();
  });
});
