import { writeFileSync } from 'node:fs';
import type { FileChooser, Locator, Page } from '@playwright/test';
import { feedPostsOf } from '@sandbox/features/activity-feed/records';
import { pendingUploadsOf } from '@sandbox/features/videos/records';
import { CAST } from '@sandbox/platform/cast';
import { feedPost, choosePostAction, FEED_PATH } from '../support/feed-steps';
import { expect, expectAccessible, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { dismissAlertDialog } from '../support/login-steps';

const editor = (page: Page) => page.getByRole('textbox', { name: "What's on your mind?" });

/**
 * Creates a video on disk, because passing a large file to the browser from memory would take many seconds. Returns the
 * file's path.
 */
function video(megabytes: number): string {
  const path = test.info().outputPath('harbour.mp4');
  writeFileSync(path, Buffer.alloc(megabytes * 2 ** 20));
  return path;
}

async function pick(page: Page, name: string, file: Parameters<FileChooser['setFiles']>[0]): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, name).last().click()]);
  await chooser.setFiles(file);
}

async function pressByKeyboard(target: Locator, move: 'Tab' | 'Shift+Tab' = 'Tab'): Promise<void> {
  const { keyboard } = target.page();
  await expect(target).toBeEnabled();
  for (let step = 0; step < 20 && !(await target.evaluate((element) => element.matches(':focus'))); step++)
    await keyboard.press(move);
  await expect(target).toBeFocused();
  await keyboard.press('Enter');
}

/**
 * Calls `open`, and waits until the dialog has fully opened. The dialog then takes the focus, which would interrupt a
 * test that is already typing.
 */
async function waitUntilOpen(page: Page, open: () => Promise<void>): Promise<void> {
  const opened = page.evaluate(
    () => new Promise<void>((resolve) => addEventListener('ionModalDidPresent', () => resolve(), { once: true })),
  );
  await Promise.all([opened, open()]);
}

/** Types part of the name at a user's pace, without waiting for the list of people. Then selects the person. */
async function mention(page: Page, name: string): Promise<void> {
  await page.keyboard.type(` @${name.slice(-5)}`, { delay: 60 });
  await expect(page.getByRole('searchbox')).toHaveValue(name.slice(-5));
  await page.locator('ion-popover').getByRole('button', { name }).click();
  await expect(editor(page)).toContainText(`@${name}`);
}

test('others see a post with rich text, a mention and a photo, which its author edits and deletes', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  await visit(FEED_PATH, { as: CAST.maya });
  const tom = await visitInSecondBrowser(FEED_PATH, { as: CAST.tom });
  await waitForSubscribers(demo, { browsers: 2 });

  const photo = { name: 'view.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await waitUntilOpen(page, () => pick(page, 'Add Photo', photo));
  await expect(button(page, 'Remove photo')).toBeVisible();
  await editor(page).fill('x'.repeat(1995));
  await expect(page.getByText("You've reached the limit of 2000 characters")).toBeVisible();
  await expect(button(page, 'Post')).toBeDisabled();
  await editor(page).fill('What a view');
  await mention(page, 'Tom Lindqvist');
  await button(page, 'Bold').click();
  await page.keyboard.type(' today');
  await expectAccessible(page);

  sandbox.traffic.fail('POST /api/apps/demo/feedposts/', {
    status: 400,
    body: { non_field_errors: ['Slow down'] },
    times: 1,
  });
  await button(page, 'Post').click();
  await dismissAlertDialog(page, 'Slow down');
  await expect(button(page, 'Post')).toBeFocused();
  await button(page, 'Post').dblclick();
  await expect(feedPost(page, 'What a view')).toHaveCount(1);
  await expect(button(page, 'New posts')).toHaveCount(0);

  await button(tom, 'New posts').click();
  const seen = feedPost(tom, 'What a view');
  await expect(seen.locator('strong')).toHaveText('today');
  await expect(seen.getByRole('img', { name: 'Picture' })).toHaveAttribute('src', /uploads/);

  await waitUntilOpen(page, () => choosePostAction(feedPost(page, 'What a view'), 'Edit Post'));
  await editor(page).click();
  await page.keyboard.press('Control+End');
  await mention(page, 'Priya Raman');
  await button(page, 'Save Changes').click();
  await expect(seen).toContainText('What a view @Tom Lindqvist today @Priya Raman');
  await expect(seen.getByRole('link')).toHaveText(['@Tom Lindqvist', '@Priya Raman']);
  expect(feedPostsOf(demo)[0]?.text?.match(/data-tagged-id="\d+"/g)).toEqual([
    'data-tagged-id="2"',
    'data-tagged-id="3"',
  ]);

  await choosePostAction(feedPost(page, 'What a view'), 'Delete Post');
  await expect(page.getByRole('article').first()).toContainText('Standing room');
});

test('the user adds a text to a post that contains only a photo', async ({ page, visit, demo }) => {
  const [post] = feedPostsOf(demo);
  Object.assign(post ?? {}, { author: { ...post?.author, id: CAST.maya.id }, text: '' });
  await visit(FEED_PATH, { as: CAST.maya });
  await choosePostAction(page.getByRole('article').first(), 'Edit Post');
  await editor(page).fill('The new quay');
  await button(page, 'Save Changes').click();
  await expect(feedPost(page, 'The new quay')).toBeVisible();
  expect(post?.text).toContain('The new quay');
});

test('saving a post that another device has changed first shows both texts', async ({ page, visit, demo }) => {
  await visit(FEED_PATH, { as: CAST.maya });
  await button(page, "What's on your mind?").click();
  await editor(page).fill('Trams');
  await button(page, 'Post').click();
  await choosePostAction(feedPost(page, 'Trams'), 'Edit Post');
  await editor(page).fill('Trams and trees');

  const [post] = feedPostsOf(demo);
  Object.assign(post ?? {}, { text: '<p>Trams and ferries</p>' });
  await button(page, 'Save Changes').click();
  await expect(page.getByText('changed elsewhere meanwhile')).toBeVisible();
  await expect(editor(page)).toContainText('Trams and ferries');
  expect(post?.text).not.toContain('trees');
  await button(page, 'Save Changes').click();
  await expect.poll(() => post?.text).toMatch(/ferries.*trees/s);
});

test('a reload while a post is being sent leaves the editor empty if the server has stored the post', async ({
  page,
  visit,
}) => {
  await visit(FEED_PATH, { as: CAST.maya });
  await button(page, "What's on your mind?").click();
  await editor(page).fill('Trams & trees');
  const stored = Promise.withResolvers<undefined>();
  await page.route(
    /\/feedposts\/\?/,
    async (route) => {
      await route.fetch();
      stored.resolve(undefined);
    },
    { times: 1 },
  );
  await button(page, 'Post').click();
  await stored.promise;
  await page.reload();
  await expect(feedPost(page, 'Trams & trees')).toBeVisible();
  await button(page, "What's on your mind?").click();
  await expect(editor(page)).toHaveText('');
});

test('a post that the user cancels while it is being sent returns with its photo only if sending fails', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const POSTING = 'POST /api/apps/demo/feedposts/';
  const dialog = page.locator('ion-modal');
  const photo = dialog.getByRole('img', { name: 'Picture' });
  await visit(FEED_PATH, { as: CAST.maya });
  const open = () => button(page, "What's on your mind?").click();
  const addPhoto = async () =>
    pick(page, 'Add Photo', { name: 'view.png', mimeType: 'image/png', buffer: await page.screenshot() });
  const cancelWhileSending = async () => {
    const release = sandbox.traffic.hold(POSTING);
    const requestCount = sandbox.traffic.requests(POSTING).length;
    await button(page, 'Post').click();
    await expect.poll(() => sandbox.traffic.requests(POSTING)).toHaveLength(requestCount + 1);
    await button(page, 'Cancel').click();
    await expect(dialog).toHaveCount(0);
    return release;
  };
  sandbox.traffic.fail(POSTING, { times: 3 });
  await addPhoto();
  await expect(photo).toBeVisible();
  const firstSource = (await photo.getAttribute('src')) ?? '';
  await editor(page).fill('Trams & trees');
  (await cancelWhileSending())();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await open();
  await expect(editor(page)).toHaveText('Trams & trees');

  const fail = await cancelWhileSending();
  await open();
  await expect(editor(page)).toHaveText('');
  fail();
  await expect(editor(page)).toHaveText('Trams & trees');
  await expect(photo).toHaveAttribute('src', firstSource);

  const failAgain = await cancelWhileSending();
  await addPhoto();
  await expect(photo).toBeVisible();
  failAgain();
  await expect(editor(page)).toHaveText('Trams & trees');
  await expect(photo).not.toHaveAttribute('src', firstSource);
  const secondSource = await photo.getAttribute('src');

  (await cancelWhileSending())();
  await expect(feedPost(page, 'Trams & trees')).toHaveCount(1);
  expect(feedPostsOf(demo)[0]?.photo).toBe(secondSource);
  await open();
  await expect(editor(page)).toHaveText('');
  await expect(photo).toHaveCount(0);
});

test('selecting text in a post doesn’t open the post, but a click does', async ({ page, visit }) => {
  await visit(FEED_PATH, { as: CAST.maya });
  const textInPost = feedPost(page, 'Three things').getByText('Pilot in paint');
  await textInPost.scrollIntoViewIfNeeded();
  const { x = NaN, y = NaN, height = NaN } = (await textInPost.boundingBox()) ?? {};
  await page.mouse.move(x + 5, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + 80, y + height / 2, { steps: 4 });
  await page.mouse.up();
  const selected = () => page.evaluate(() => String(getSelection()).trim());
  expect(await selected()).toContain('in p');
  await page.mouse.dblclick(x + 15, y + height / 2);
  expect(await selected()).toBe('Pilot');
  await page.clock.fastForward(1000);
  await expect(page).toHaveURL(FEED_PATH);

  await textInPost.click();
  await expect(page).toHaveURL(`${FEED_PATH}/2`);
});

test('a video uploads in chunks, shows its progress and is posted', async ({ page, visit, demo }) => {
  // On a busy machine, intercepting the chunks takes most of a minute.
  test.slow();
  const lastChunk = Promise.withResolvers<undefined>();
  let chunks = 0;
  // The video needs two chunks. The test holds back the second one.
  await page.route('**/video-uploads/**', async (route) => {
    if (++chunks === 2) await lastChunk.promise;
    await route.continue();
  });
  await visit(FEED_PATH, { as: CAST.maya });
  await pick(page, 'Add Video', video(31));

  await expect.poll(() => chunks, { timeout: 60_000 }).toBe(2);
  const progress = page.getByRole('progressbar', { name: 'Video upload' });
  await expect.poll(async () => Number(await progress.getAttribute('value'))).toBeGreaterThan(0);
  await expect(button(page, 'Post')).toBeDisabled();
  lastChunk.resolve(undefined);
  await expect(page.getByText('Video uploaded successfully').first()).toBeVisible();
  expect(pendingUploadsOf(demo).size).toBe(0);

  await button(page, 'Post').click();
  await expect(
    page
      .getByRole('article')
      .first()
      .getByRole('button', { name: /harbour\.mp4/ }),
  ).toBeVisible();
});

test('a video upload continues after a short time offline, and after a failed chunk', async ({
  page,
  context,
  visit,
  demo,
  sandbox,
}) => {
  const chunkRequests = () => sandbox.traffic.requests(/^PUT \/video-uploads\/.*\?ngsw-bypass$/);
  const success = page.getByText('Video uploaded successfully');
  await visit(FEED_PATH, { as: CAST.maya });
  const release = sandbox.traffic.hold('PUT /video-uploads/');
  await pick(page, 'Add Video', video(1));
  await expect.poll(chunkRequests).toHaveLength(1);

  await context.setOffline(true);
  await context.setOffline(false);
  await expect(page.getByText('Back online')).toBeVisible();
  await expect(success).toHaveCount(0);

  sandbox.traffic.fail('PUT /video-uploads/', { status: 0, times: 1 });
  release();
  await expect(success.first()).toBeVisible();
  expect([chunkRequests().length, pendingUploadsOf(demo).size]).toEqual([2, 0]);
});

test('the user selects, removes, reselects and posts a video with the keyboard only', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const dialogButton = (name: string) => page.locator('ion-modal').getByRole('button', { name, exact: true });
  const choose = async () => {
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), pressByKeyboard(dialogButton('Add Video'))]);
    await chooser.setFiles(video(1));
  };
  await visit(FEED_PATH, { as: CAST.maya });
  await page.getByRole('button', { name: "What's on your mind?" }).press('Enter');
  await expect(editor(page)).toBeFocused();

  const release = sandbox.traffic.hold('POST /api/apps/demo/videos/');
  await choose();
  await pressByKeyboard(dialogButton('Remove video'), 'Shift+Tab');
  await expect(page.getByText('Video upload cancelled').first()).toBeVisible();
  release();

  await choose();
  await expect(page.getByText('Video uploaded successfully').first()).toBeVisible();
  await pressByKeyboard(dialogButton('Post'), 'Shift+Tab');
  await expect(editor(page)).toHaveCount(0);
  expect(feedPostsOf(demo)[0]).toMatchObject({ author: { id: CAST.maya.id }, video: expect.any(Number) });
});

test('a photo or video that is removed, rejected or cancelled is never posted', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const cancelled = page.locator('pv-notification', { hasText: 'Video upload cancelled' });
  await visit(FEED_PATH, { as: CAST.maya });

  sandbox.traffic.hold('/get-upload-url/');
  await pick(page, 'Add Photo', { name: 'view.png', mimeType: 'image/png', buffer: await page.screenshot() });
  await button(page, 'Remove photo').click();

  const release = sandbox.traffic.hold('POST /api/apps/demo/videos/');
  await pick(page, 'Add Video', video(1));
  await button(page, 'Remove video').click();
  await expect(cancelled).toBeVisible();
  release();
  await page.clock.fastForward(10_000);
  await expect(cancelled).toHaveCount(0);

  await page.route('**/video-uploads/**', (route) => route.fulfill({ status: 400 }), { times: 1 });
  await pick(page, 'Add Video', video(1));
  await expect(page.locator('pv-notification')).toHaveCount(1);
  await expect(button(page, 'Remove video')).toHaveCount(0);
  await editor(page).fill('Words alone');
  await button(page, 'Post').click();
  await expect(feedPost(page, 'Words alone')).toBeVisible();
  expect(feedPostsOf(demo)[0]).not.toMatchObject({ photo: expect.any(String) });
  expect(feedPostsOf(demo)[0]?.video).toBeUndefined();

  await page.clock.fastForward(20_000);
  await expect(cancelled).toHaveCount(0);
  await page.route('**/video-uploads/**', () => undefined);
  const chunk = page.waitForRequest('**/video-uploads/**');
  await pick(page, 'Add Video', video(1));
  await chunk;
  await Promise.all([
    page.waitForEvent('requestfailed', (request) => request.method() === 'PUT'),
    button(page, 'Cancel').click(),
  ]);
  await expect(cancelled).toBeVisible();
});
