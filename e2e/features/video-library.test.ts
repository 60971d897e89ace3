import type { Locator, Page } from '@playwright/test';
import { videosOf } from '@sandbox/features/videos/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, test } from '../support/journey';
import { expectPlaying } from '../support/player';
import { tryAgain } from '../support/try-again';

const SECTIONS = '/demo/modules/12/videolibrary';
const LIST = '/demo/modules/32/videolibrary';
const play = (page: Page, title: string) => page.getByRole('button', { name: `Show video page button: ${title}` });
const cards = (scope: Page | Locator) => scope.locator('pv-video-card');

test('sections load as the user scrolls, and a video can be found, played and liked', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(SECTIONS, { as: CAST.maya });
  await page.getByRole('region', { name: 'Workshops' }).waitFor();
  await expectAccessible(page);
  await page.locator('.library').evaluate((library) => library.scrollTo(0, library.scrollHeight));
  await expect(page.getByRole('main').getByRole('region')).toHaveCount(6);
  expect(sandbox.traffic.requests('/sections/table/').map(({ url }) => url.split('?')[1])).toEqual([
    'search=&offset=0&limit=5',
    'search=&offset=5&limit=5',
  ]);

  await page.getByRole('searchbox').fill('harpsichord');
  await expect(page.getByText('No results found for: "harpsichord"')).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Summit on demand' })).toBeHidden();
  await page.getByRole('searchbox').fill('sponge');
  await expect(cards(page)).toHaveCount(1);
  expect(await page.evaluate(() => !!customElements.get('mux-player'))).toBe(false);
  await play(page, 'The sponge district').click();
  await expectPlaying(page);

  const like = page.getByRole('button', { name: 'Like this video' });
  await like.click();
  await expect(like).toHaveAttribute('aria-pressed', 'true');
  await expect(like.locator('..')).toContainText('27');
  expect(sandbox.traffic.requests('/like/')[0]?.body).toEqual({});
  await page.reload();
  await like.click();
  await expect(like.locator('..')).toContainText('26');
  await expectAccessible(page);

  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Summit on demand' })).toBeVisible();
  await expect(page.getByRole('searchbox')).toBeEmpty();
});

test('the list layout shows the featured video separately, and the others in a row that can be searched', async ({
  page,
  visit,
  demo,
}) => {
  findByIdOr404(videosOf(demo), 101).thumbnail = `${demo.platform.apiOrigin}/missing.png`;
  await visit(SECTIONS);
  await page.getByRole('link', { name: 'Highlights' }).click();
  await expect(page.getByRole('heading', { name: 'A first look at the summit' })).toBeVisible();
  await expect(cards(page)).toHaveCount(14);
  await expect(cards(page).first().getByRole('progressbar')).toHaveCount(0);

  await cards(page).first().hover();
  await page.mouse.wheel(0, 5000);
  await expect(cards(page)).toHaveCount(23);

  await page.getByRole('searchbox').fill('look summit');
  await expect(page.getByRole('heading', { name: 'Editors’ picks' })).toBeHidden();
  await page.getByRole('searchbox').fill('');
  await play(page, 'The century of the city').click();
  await expect(page.getByText('You must be logged in to watch videos on demand')).toBeVisible();
  await expect(page).toHaveURL(`${LIST}/display`);
});

test('a row loads the next page if all videos on the first page are featured', async ({ page, visit, demo }) => {
  for (const video of videosOf(demo).slice(0, 15)) video.featured = true;
  await visit(LIST);
  await expect(cards(page)).toHaveCount(9);
});

test('a video that fails to open redirects to the library, which shows the error', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  findByIdOr404(videosOf(demo), 1).featured = false;
  await visit(`${LIST}/video/999`, { as: CAST.maya });
  await expect(page).toHaveURL(`${LIST}/display`);
  await expect(page.getByText("We couldn't find any data to display")).toBeVisible();

  sandbox.traffic.fail('/playback-ids/');
  await page.goto(`${SECTIONS}/video/101`);
  await expect(page).toHaveURL(`${SECTIONS}/display`);
  await expect(page.getByText('Http failure response').first()).toBeVisible();
});

test('a failed search shows an error only after the user searches, and a failed section can be retried', async ({
  page,
  visit,
  sandbox,
}) => {
  const workshops = page.getByRole('region', { name: 'Workshops' });
  let endFault = sandbox.traffic.fail('/videolibrary/search/');
  await visit(SECTIONS);
  await expect(cards(workshops).first()).toBeVisible();
  await expect.poll(() => sandbox.traffic.requests('/videolibrary/search/')[0]?.status).toBe(500);
  await expect(page.locator('pv-notification')).toHaveCount(0);

  await page.getByRole('searchbox').fill('sponge');
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  endFault();
  await tryAgain(page);
  await expect(cards(page)).toHaveCount(1);

  endFault = sandbox.traffic.fail(/\/sections\/[^/]+\/videos\//);
  await page.getByRole('searchbox').fill('');
  await expect(workshops).toContainText('Something went wrong');
  await expectAccessible(page);
  endFault();
  await tryAgain(workshops);
  await expect(cards(workshops).first()).toBeVisible();
});
