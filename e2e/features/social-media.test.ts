import type { Locator, Page } from '@playwright/test';
import { newTweet, socialMediaOf, tweetsOf } from '@sandbox/features/social-media/records';
import { expect, expectAccessible, test } from '../support/journey';
import { navigateInApp } from '../support/navigation';

test.use({ viewport: { width: 1440, height: 700 } });

const button = (page: Page, name: string) => page.getByRole('button', { name });

/**
 * Clicks a control that opens a social network in a new window. Returns the part of the window's URL after `/social/`.
 */
async function urlOpenedBy(control: Locator): Promise<string | undefined> {
  const [window] = await Promise.all([control.page().context().waitForEvent('page'), control.click()]);
  await window.waitForURL(/social/);
  await window.close();
  return window.url().split('/social/')[1];
}

test("each network's page embeds the account and links to the network's site", async ({ page, visit, demo }) => {
  socialMediaOf(demo).snapchat_username = 'a&b/c';
  await visit('/demo/modules/19');
  await expect(page.getByRole('main').getByRole('listitem')).toHaveCount(7);
  await expectAccessible(page);
  expect(await urlOpenedBy(button(page, 'View on LinkedIn'))).toBe('linkedin/company/horizon-cities-summit/');

  await button(page, 'View facebook feed').click();
  await expect(page.locator('iframe')).toHaveAttribute('src', /page\.php\?href=.*HorizonCitiesSummit%2F&.*width=500/);
  expect(await urlOpenedBy(button(page, 'View on Facebook'))).toBe('facebook/HorizonCitiesSummit/');

  await page.goBack();
  await button(page, 'HorizonCitiesTV').click();
  await expect(page.locator('iframe')).toHaveAttribute('src', /user_uploads&list=HorizonCitiesTV&controls=0$/);

  await page.goBack();
  await button(page, 'a&b/c').click();
  await expect(page.getByRole('img', { name: 'View on Snapchat' })).toHaveAttribute(
    'src',
    /username=a%26b\/c&type=PNG$/,
  );
  expect(await urlOpenedBy(button(page, 'View on Snapchat'))).toBe('snapchat/add/a%26b/c/');
});

test('tweets appear in columns with links, and scrolling loads older and newer tweets', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/modules/19/social-media/twitter-hashtags');
  const tweets = page.getByRole('main').getByRole('listitem');
  await expect(tweets).toHaveCount(10);
  await expect(tweets.first()).toContainText('10 June 2026');
  await expect(tweets.nth(3)).toContainText(/Horizon Cities Summit retweeted\s*Tom Lindqvist/);
  const columns = () =>
    tweets.evaluateAll((items) => new Set(items.map((item) => item.getBoundingClientRect().x)).size);
  await expect.poll(columns).toBe(3);
  expect(await urlOpenedBy(tweets.first().getByRole('link', { name: '#HorizonSummit' }))).toBe(
    'twitter/hashtag/HorizonSummit',
  );
  expect(await urlOpenedBy(button(page, 'View on Twitter'))).toBe(
    'twitter/search?q=%23HorizonSummit%20OR%20%23LiveableCities',
  );
  expect(sandbox.traffic.requests('-tweets/')).toHaveLength(1);

  const list = page.locator('pv-tweet-list');
  await list.evaluate((scroller) => scroller.scrollTo(0, scroller.scrollHeight));
  await expect(tweets).toHaveCount(19);

  tweetsOf(demo).unshift(newTweet(demo, 20, 'The doors are open. #HorizonSummit'));
  await list.evaluate((scroller) => scroller.scrollTo(0, 0));
  await expect(tweets.first()).toContainText('The doors are open.');
});

test('a list of tweets that is too short to scroll loads more tweets when the user tries to scroll', async ({
  page,
  visit,
}) => {
  await page.setViewportSize({ width: 1440, height: 3000 });
  await visit('/demo/modules/19/social-media/twitter-hashtags');
  const tweets = page.getByRole('main').getByRole('listitem');
  await expect(tweets).toHaveCount(10);
  await tweets.first().hover();
  await page.mouse.wheel(0, 100);
  await expect(tweets).toHaveCount(19);
});

test('a module with one network opens its page directly, and the Back button skips the list', async ({
  page,
  visit,
  demo,
}) => {
  const settings = socialMediaOf(demo);
  Object.assign(settings, {
    facebook_username: '',
    instagram_username: '',
    linkedin: '',
    snapchat_username: '',
    youtube_username: null,
    twitter_hashtags: [],
  });
  tweetsOf(demo).length = 0;
  await visit('/demo/modules/16/info-page');
  await page.getByRole('link', { name: 'Social Media' }).click();

  await expect(page).toHaveURL(/social-media\/twitter$/);
  await expect(page.getByText('There are no Tweets to display')).toBeVisible();
  await expect(button(page, 'View on Twitter')).toBeHidden();
  await page.goBack();
  await expect(button(page, 'Getting here')).toBeVisible();

  // LinkedIn has no page in the app, so its site opens in a new window, and the list stays visible. After a return with
  // the browser's Back button, the site doesn't open again.
  Object.assign(settings, { twitter_username: '', linkedin: 'horizon-cities-summit' });
  const [site] = await Promise.all([
    page.context().waitForEvent('page'),
    page.getByRole('link', { name: 'Social Media' }).click(),
  ]);
  await site.close();
  await expect(button(page, 'View on LinkedIn')).toBeVisible();
  await navigateInApp(page, '/demo/people/2');
  await expect(button(page, 'View on LinkedIn')).toHaveCount(0);
  await page.goBack();
  await expect(button(page, 'View on LinkedIn')).toBeVisible();
  expect(page.context().pages()).toHaveLength(1);
  await Promise.all([page.context().waitForEvent('page'), page.getByRole('link', { name: 'Social Media' }).click()]);
});
