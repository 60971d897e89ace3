import { bannerAdsOf } from '@sandbox/features/banner-ads/records';
import { expect, test } from '../support/journey';

test('sponsor banners rotate in order of id, and a click opens the visible one', async ({ page, visit, demo }) => {
  await visit('/demo');
  const banner = page.locator('pv-banner-ad img.shown');
  await expect(banner).toBeVisible();
  await page.clock.pauseAt(Date.parse(demo.inMinutes(1)));

  const shownAds: number[] = [];
  for (let turn = 0; turn < 4; turn++) {
    const previousImage = await banner.getAttribute('src');
    await page.clock.runFor(4000);
    await page.clock.runFor(50);
    await expect(banner).not.toHaveAttribute('src', previousImage ?? '');
    const image = await banner.getAttribute('src');
    shownAds.push(bannerAdsOf(demo).find((ad) => ad.image === image)?.id ?? 0);
  }
  expect('3,5,9,3,5,9').toContain(shownAds.join());

  const [sponsor] = await Promise.all([page.context().waitForEvent('page'), banner.click()]);
  await expect(sponsor).toHaveURL(new RegExp(`/sponsors/${shownAds.at(-1)}/$`));
});
