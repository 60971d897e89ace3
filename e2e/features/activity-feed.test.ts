import {
  feedPostsOf,
  feedSettingsOf,
  newPostOrComment,
  newPost,
  publishPost,
  reportedPostsOf,
} from '@sandbox/features/activity-feed/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { feedPost, choosePostAction, FEED_PATH } from '../support/feed-steps';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { logIn } from '../support/login-steps';
import { openViaEmptyPage } from '../support/navigation';

test.use(PHONE);

test('two users see each other’s likes, comments and replies immediately', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
}) => {
  await visit(`${FEED_PATH}/2`, { as: CAST.maya });
  const tom = await visitInSecondBrowser(FEED_PATH, { as: CAST.tom });
  await waitForSubscribers(demo, { browsers: 2 });
  const post = feedPost(tom, 'Three things');
  const likes = findByIdOr404(feedPostsOf(demo), 2).likes.length;
  await expect(feedPost(tom, 'Standing room')).toContainText('5 comments');
  await expect(button(tom, 'View all 3 comments').first()).toBeVisible();

  await post.getByRole('button', { name: 'Like this post' }).click();
  await expect(page.getByRole('img', { name: `Liked by ${likes + 1} people` })).toBeVisible();
  await post.getByRole('textbox').fill('<b>Paint</b> & stone');
  await post.getByRole('button', { name: 'Send comment' }).click();
  const comment = page.locator('pv-activity-feed-comment', { hasText: '<b>Paint</b> & stone' });
  await comment.getByRole('button', { name: 'Liked by 0 people' }).tap();
  await expect(comment.getByRole('button', { name: 'Liked by 1 person' })).toHaveAttribute('aria-pressed', 'true');

  await post.getByRole('button', { name: 'Comment on this post' }).click();
  await comment.getByRole('button', { name: 'Replied by 0 people' }).tap();
  await expect(page.getByText('Replying to Tom Lindqvist:')).toBeVisible();
  await page.keyboard.type('Thanks @Lindq', { delay: 60 });
  await page.getByRole('dialog').getByRole('button', { name: 'Tom Lindqvist' }).tap();
  await expect(page.getByLabel('Write a reply...')).toHaveValue('Thanks @Tom Lindqvist');
  await button(page, 'Post').tap();
  await expect(tom.getByRole('link', { name: '@Tom Lindqvist' })).toHaveAttribute('href', '/demo/people/2');
  await expect(page.getByRole('link', { name: '@Tom Lindqvist' })).toHaveCount(1);
  await expectAccessible(page);

  await button(page, 'Options').tap();
  await button(page, 'Delete Comment').tap();
  await expect(comment.getByRole('button', { name: 'Replied by 0 people' })).toBeVisible();
});

test('posts and comments show images from the media host only, videos, and buttons that open modules', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const post = findByIdOr404(feedPostsOf(demo), 2);
  post.text = `<p>Welcome! <img alt="Stage" src="${post.author?.app_picture}"><img alt="Spy" src="${sandbox.thirdPartyOrigin}/a.png"></p>
    <pv-video videoid="1"></pv-video><button class="a" pv-open-module="${MODULE_IDS.documents}">Slides</button>`;
  Object.assign(post.comments[0] ?? {}, { text: post.text.replace('Slides', 'Notes') });
  await visit(`${FEED_PATH}/2`, { as: CAST.maya });

  await expect(page.getByRole('img', { name: 'Stage' })).toHaveCount(2);
  await expect(page.getByRole('img', { name: 'Spy' })).toHaveCount(0);
  await expect(button(page, /A first look at the summit/).first()).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Notes').click();
  await expect(page).toHaveURL(/\/document/);
  await visit(FEED_PATH, { as: CAST.maya });
  await button(page, 'Slides').click();
  await expect(page).toHaveURL(/\/document/);
});

test('starting a reply takes over the text of the comment field, and a rejected reply stays with its comment', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const { comments } = findByIdOr404(feedPostsOf(demo), 1);
  const [first, second] = comments.filter(({ parent_comment }) => !parent_comment);
  Object.assign(first ?? {}, { text: 'Paint' });
  Object.assign(second ?? {}, { text: 'Stone' });
  const reply = (text: string) =>
    page
      .locator('pv-activity-feed-comment', { hasText: text })
      .getByRole('button', { name: /^Replied by/ })
      .first()
      .tap();
  const replyField = page.getByLabel('Write a reply...');
  const comment = page.getByLabel('Write a comment...');
  await visit(`${FEED_PATH}/1`, { as: CAST.maya });
  await comment.fill('Which colour?');
  await reply('Paint');
  await expect(replyField).toHaveValue('Which colour?');
  sandbox.traffic.fail('/reply/', { status: 400, times: 1 });
  await button(page, 'Post').tap();
  await expect(replyField).toHaveValue('Which colour?');

  await openViaEmptyPage(page, `modules/${MODULE_IDS.feed}/feed/1`);
  await expect(replyField).toHaveValue('Which colour?');
  await reply('Stone');
  await expect(replyField).toHaveValue('');
  await button(page, 'Comment on this post').tap();
  await expect(comment).toHaveValue('');
  await reply('Paint');
  await expect(replyField).toHaveValue('Which colour?');
  await button(page, 'Post').tap();
  await expect(replyField).toHaveValue('');
  await expect.poll(() => comments.find(({ text }) => text === 'Which colour?')?.parent_comment).toBe(first?.id);
});

test('a comment that fails after the user has left shows a notification that opens the post', async ({
  page,
  visit,
  sandbox,
}) => {
  const COMMENTING = /POST .*feedpostcomments/;
  const notification = page.locator('pv-notification');
  const fail = sandbox.traffic.hold(COMMENTING);
  sandbox.traffic.fail(COMMENTING, { times: 2 });
  await visit(FEED_PATH, { as: CAST.maya });
  const post = page.getByRole('article').filter({ hasText: 'Standing room' });
  for (const text of ['Which hall?', 'Is there a queue?']) {
    await post.getByRole('textbox').fill(text);
    await post.getByRole('button', { name: 'Send comment' }).click();
  }
  await openViaEmptyPage(page, 'user/notes');
  fail();
  await expect(notification).toHaveText(/Something went wrong.*Priya Raman.*Which hall\?.*Is there a queue\?/s);
  await page.clock.fastForward(60_000);
  await notification.getByRole('button', { name: /Which hall/ }).click();
  await expect(page.getByLabel('Write a comment...')).toHaveValue('Which hall?\nIs there a queue?');
  await expect(notification).toHaveCount(0);
});

test('a failed comment in the list has a lasting notification only if its field is out of view', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const COMMENTING = /POST .*feedpostcomments/;
  const notification = page.locator('pv-notification');
  const post = feedPost(page, 'Standing room');
  const field = post.getByRole('textbox');
  const send = post.getByRole('button', { name: 'Send comment' });
  sandbox.traffic.fail(COMMENTING, { times: 2 });
  await visit(FEED_PATH, { as: CAST.maya });
  await field.fill('Which hall?');
  await send.click();
  await expect(notification).toHaveText(/Something went wrong/);
  await expect(field).toHaveValue('Which hall?');
  await page.clock.fastForward(10_000);
  await expect(notification).toHaveCount(0);

  const fail = sandbox.traffic.hold(COMMENTING);
  await send.click();
  await feedPost(page, 'Three things').getByRole('textbox').scrollIntoViewIfNeeded();
  await expect(field).not.toBeInViewport();
  fail();
  await expect(notification).toHaveText(/Something went wrong.*Priya Raman.*Which hall\?/s);
  await page.clock.fastForward(60_000);
  await expect(notification).toHaveCount(1);

  const { comments } = findByIdOr404(feedPostsOf(demo), 1);
  comments.unshift({ ...newPostOrComment(demo, CAST.maya.id, 'Which hall?'), parent_comment: null });
  await openViaEmptyPage(page, `modules/${MODULE_IDS.feed}/feed`);
  await expect(post).toContainText('Which hall?');
  await expect(field).toHaveValue('');
  await expect(notification).toHaveCount(0);
});

test('a reply that fails while the user writes a comment shows a notification that opens the reply', async ({
  page,
  visit,
  sandbox,
}) => {
  const REPLYING = /POST .*\/reply/;
  const notification = page.locator('pv-notification');
  const replyField = page.getByLabel('Write a reply...');
  const fail = sandbox.traffic.hold(REPLYING);
  sandbox.traffic.fail(REPLYING, { times: 1 });
  await visit(`${FEED_PATH}/1`, { as: CAST.maya });
  const comment = page.locator('pv-activity-feed-comment', { hasText: 'gasp in row C' });
  await comment.getByRole('button', { name: /^Replied by/ }).tap();
  await replyField.fill('So did I');
  await button(page, 'Post').tap();
  await button(page, 'Comment on this post').tap();
  await page.getByLabel('Write a comment...').fill('Which hall?');
  fail();
  await notification.getByRole('button', { name: /Tom Lindqvist.*So did I/s }).tap();
  await expect(replyField).toHaveValue('So did I');
  await expect(notification).toHaveCount(0);
});

test('a new comment and a like stay visible when an older response arrives', async ({ page, visit, demo, sandbox }) => {
  await visit(FEED_PATH, { as: CAST.maya });
  await waitForSubscribers(demo);
  const post = page.getByRole('article').first();
  await expect(post).toBeVisible();

  const responseFetched = Promise.withResolvers<undefined>();
  const release = Promise.withResolvers<undefined>();
  await page.route(
    '**/feedposts/table/**',
    async (route) => {
      const response = await route.fetch();
      responseFetched.resolve(undefined);
      await release.promise;
      await route.fulfill({ response });
    },
    { times: 1 },
  );
  sandbox.realtime.dropConnections();
  sandbox.advanceClock({ minutes: 3 });
  await responseFetched.promise;
  await post.getByRole('textbox').fill('Only once');
  await post.getByRole('button', { name: 'Send comment' }).click();
  await post.getByRole('button', { name: 'Like this post' }).click();
  await expect(post).toContainText('Only once');
  await expect(post.getByRole('button', { name: 'Like this post' })).toHaveAttribute('aria-pressed', 'true');

  const requestCount = sandbox.traffic.requests('/feedposts/table/').length;
  release.resolve(undefined);
  await expect.poll(() => sandbox.traffic.requests('/feedposts/table/').length).toBeGreaterThan(requestCount);
  await expect(post).toContainText('Only once');
  await expect(post.getByRole('button', { name: 'Like this post' })).toHaveAttribute('aria-pressed', 'true');
});

test('the user reports a post and hides all posts of its author', async ({ page, visit, demo }) => {
  await visit(FEED_PATH, { as: CAST.maya });
  await choosePostAction(feedPost(page, 'Standing room'), 'Report this post');
  await expect(button(page, 'Submit')).toBeDisabled();
  await page.getByLabel('Fake News').check();
  await expectAccessible(page);
  await button(page, 'Submit').tap();
  await expect(page.getByText('This post has been reported.').first()).toBeVisible();
  expect(reportedPostsOf(demo)).toEqual([{ post: 1, reason: 'FAKE_NEWS' }]);

  await feedPost(page, 'Standing room').getByRole('button', { name: 'Picture' }).tap();
  await expect(page).toHaveURL(`${FEED_PATH}/1`);
  await expect(page).toHaveTitle(/Feed Post/);
  await page.clock.fastForward(20_000);
  await choosePostAction(feedPost(page, 'Standing room'), 'Hide all posts from this user');
  await expect(page.getByRole('article').first()).toContainText('Three things');
  // The toolbar must have no Back button, which would lead back to the hidden post.
  await expect(button(page, 'Navigation Back')).toBeHidden();
});

test('a deleted post disappears from an open list immediately, and the other posts stay in place', async ({
  page,
  visit,
  demo,
}) => {
  const posts = feedPostsOf(demo);
  const remove = (index: number) => posts.splice(index, 1).forEach((post) => publishPost(demo, 'delete', post));
  await visit(FEED_PATH);
  await waitForSubscribers(demo);
  const other = feedPost(page, 'Three things');
  // Simulates a browser without scroll anchoring.
  await page
    .locator('ion-content .inner-scroll')
    .last()
    .evaluate(({ style }) => {
      style.setProperty('overflow-anchor', 'none');
    });
  await other.evaluate((element) => element.scrollIntoView());
  const { y = NaN } = (await other.boundingBox()) ?? {};
  remove(0);
  await expect(feedPost(page, 'Standing room')).toHaveCount(0);
  expect(Math.abs(((await other.boundingBox())?.y ?? NaN) - y)).toBeLessThan(2);

  posts.unshift(newPost(demo, CAST.tom.id, 'An insult'));
  publishPost(demo, 'create', findByIdOr404(posts, posts[0]?.id ?? 0));
  await expect(button(page, 'New posts')).toBeVisible();
  remove(0);
  await expect(button(page, 'New posts')).toHaveCount(0);
});

test('scrolling loads pages in both directions without jumps, gaps or duplicates while others post', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const posts = feedPostsOf(demo);
  for (const post of posts) post.text = `No. ${post.id}.`;
  const othersPost = () => {
    const post = newPost(demo, CAST.tom.id, '');
    post.text = `No. ${post.id}.`;
    posts.unshift(post);
    publishPost(demo, 'create', post);
  };
  const scroller = page.locator('ion-content .inner-scroll').last();
  const visibleIds = async () =>
    (await page.getByText(/^No\. \d+\.$/).allTextContents()).map((text) => Number(/\d+/.exec(text)));
  const turnPage = async (end: 'first' | 'last') => {
    const idsBefore = await visibleIds();
    const edge = feedPost(page, `No. ${idsBefore.at(end === 'first' ? 0 : -1) ?? 0}.`);
    const release = sandbox.traffic.hold('/feedposts/table/');
    await scroller.evaluate((element, top) => element.scrollTo({ top }), end === 'first' ? 0 : 1e6);
    await expect(page.locator('pv-scroll-loader pv-loading-spinner')).toBeVisible();
    const { y = NaN } = (await edge.boundingBox()) ?? {};
    release();
    await expect.poll(visibleIds).not.toEqual(idsBefore);
    await expect.poll(async () => Math.abs(((await edge.boundingBox())?.y ?? NaN) - y)).toBeLessThan(2);
    const after = await visibleIds();
    const start = posts.findIndex(({ id }) => id === after[0]);
    expect(after).toEqual(posts.slice(start, start + 30).map(({ id }) => id));
  };

  await visit(FEED_PATH, { as: CAST.maya });
  await waitForSubscribers(demo);
  await feedPost(page, 'No. 1.').getByRole('textbox').fill('Half a thought');
  // Simulates a browser without scroll anchoring.
  await scroller.evaluate(({ style }) => style.setProperty('overflow-anchor', 'none'));
  await turnPage('last');
  const { y = NaN } = (await feedPost(page, 'No. 15.').boundingBox()) ?? {};
  othersPost();
  await expect(button(page, 'New posts')).toBeInViewport();
  expect(Math.abs(((await feedPost(page, 'No. 15.').boundingBox())?.y ?? NaN) - y)).toBeLessThan(2);
  await turnPage('last');
  await expect(button(page, 'Check-in')).toHaveCount(0);
  othersPost();
  othersPost();
  await turnPage('first');
  await expect(button(page, 'Check-in')).toHaveCount(1);
  await expect(feedPost(page, 'No. 1.').getByRole('textbox')).toHaveValue('Half a thought');

  await button(page, 'New posts').tap();
  await expect(page.getByRole('article')).toHaveCount(15);
  await expect(page.getByRole('article').first()).toBeInViewport();
  await expect(button(page, 'New posts')).toHaveCount(0);
});

test('an attendee’s HTML can’t run scripts, embed pages or change the app’s styles', async ({
  page,
  visit,
  demo,
  expectedErrors,
}) => {
  // The browser reports inline event handlers when the sanitiser parses them, although they don't run.
  expectedErrors.push(/^Executing inline event handler/);
  const hostile = `<p style="position:fixed" onclick="alert(1)">Hello www.example.org</p><img src=x onerror="alert(1)">
    <script>alert(1)</script><style>body{display:none}</style><iframe src="https://evil.example"></iframe>
    <form><input></form><a href="javascript:alert(1)">tap</a>`;
  const post = findByIdOr404(feedPostsOf(demo), 2);
  for (const record of [post, ...post.comments]) record.text = hostile;
  const forbidden =
    '.pv-rich-text :is(img, script, style, iframe, form, input, [style], [onclick], [href^=javascript])';

  await visit(`${FEED_PATH}/2`, { as: CAST.maya });
  await expect(page.getByRole('link', { name: 'www.example.org' })).toHaveCount(2);
  await choosePostAction(feedPost(page, 'Hello'), 'Edit Post');
  await expect(page.getByRole('textbox', { name: "What's on your mind?" })).toContainText('Hello');
  await expect(page.locator(forbidden)).toHaveCount(0);
});

test('posts and comments that await moderation are marked, and visible only to their author', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
}) => {
  Object.assign(feedSettingsOf(demo), { moderated: true, comments_moderated: true });
  await visit(FEED_PATH, { as: CAST.maya });
  await button(page, 'Check-in').tap();
  await button(page, 'Post').tap();
  await expect(page.getByRole('article').first()).toContainText(
    /Pending Moderation.*I've just checked into the event!/s,
  );
  await feedPost(page, 'Standing room').getByRole('textbox').fill('Wonderful');
  await feedPost(page, 'Standing room').getByRole('button', { name: 'Send comment' }).tap();
  await expect(page.getByText('(Pending Moderation)')).toHaveCount(2);

  const tom = await visitInSecondBrowser(FEED_PATH, { as: CAST.tom });
  await expect(tom.getByRole('article').first()).toContainText('Standing room');
  await expect(tom.getByText('Wonderful')).toHaveCount(0);
});

test('a visitor who likes a post logs in, and the post opens', async ({ page, visit }) => {
  await visit(FEED_PATH);
  await expect(button(page, 'Log In to Post')).toBeVisible();
  await feedPost(page, 'Three things').getByRole('button', { name: 'Like this post' }).tap();
  await expect(page.getByRole('textbox')).toHaveCount(0);
  await button(page, 'Login').tap();
  await logIn(page, CAST.tom.email);
  await expect(page).toHaveURL(`${FEED_PATH}/2`);
  await expect(page.getByLabel('Write a comment...')).toBeVisible();
});

test('a visitor can report the post of a deleted user, but can’t change it', async ({ page, visit, demo }) => {
  const post = findByIdOr404(feedPostsOf(demo), 1);
  for (const postOrComment of [post, ...post.comments]) postOrComment.author = null;
  await visit(`${FEED_PATH}/1`);
  await page.getByText('Deleted User').nth(1).tap();
  await feedPost(page, 'Standing room').getByRole('button', { name: 'Open actions for this post' }).tap();
  await expect(button(page, 'Report this post')).toBeVisible();
  await expect(page.getByRole('button', { name: /^(Edit Post|Delete Comment)$/ })).toHaveCount(0);
});

test('a failed list shows an error, and an unknown post opens the not-found page', async ({ page, visit, sandbox }) => {
  sandbox.traffic.fail('/feedposts/table/');
  await visit(FEED_PATH, { as: CAST.maya });
  await expect(page.locator('pv-no-data')).toBeVisible();
  await visit(`${FEED_PATH}/99999/`);
  await expect(page).toHaveURL('/demo/404');
});
