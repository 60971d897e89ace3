import { analyticsOptInsOf, globalBannerOf } from '@sandbox/features/banner/records';
import { trackingTagsOf } from '@sandbox/features/tracking/endpoints';
import { CAST } from '@sandbox/platform/cast';
import { suspendUntil } from '../support/clock';
import { expect, expectAccessible, test } from '../support/journey';
import { button, field } from '../support/locators';
import { submitEmail } from '../support/login-steps';
import { waitForHomePage } from '../support/navigation';

test('the cookie choice is stored, sent to the server and can be changed', async ({ page, visit, demo, sandbox }) => {
  const optIn = () => analyticsOptInsOf(demo).get(CAST.maya.id);
  const stored = () => page.evaluate((): unknown => JSON.parse(localStorage.getItem('demo-cookie-preferences') ?? ''));
  const cookieBanner = page.getByRole('region', { name: 'Cookies' });

  await visit('/demo', { as: CAST.maya, firstTime: true });
  await expect(cookieBanner).toBeVisible();
  await expect.poll(optIn).toBe(false);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Accept All' }).click();
  await expect(cookieBanner).toBeHidden();
  await expect.poll(optIn).toBe(true);

  // While the request for banner ads is pending, the home page takes the focus only 2.5 seconds after it has opened. By
  // then, the cookie settings are open, and must keep the focus.
  sandbox.traffic.hold('/banner-ads/');
  await page.reload();
  await waitForHomePage(page);
  await page.getByRole('button', { name: 'Profile', exact: true }).click();
  await page.getByRole('button', { name: 'Cookie Consent' }).click();
  await page.clock.fastForward(2500);
  await expect(page.getByRole('region', { name: 'Cookie Consent' })).toBeFocused();
  const analytics = page.getByRole('switch', { name: 'Analytics cookies' });
  await expect(analytics).toBeChecked();
  await analytics.click();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Save Selection' }).click();

  await expect.poll(optIn).toBe(false);
  expect(await stored()).toEqual({
    allow_functional: true,
    allow_performance: true,
    allow_analytics: false,
    allow_advertising: true,
    cookies_dismissed: true,
  });
});

test('on a small phone, a long global banner doesn’t cover the heading of the cookie settings', async ({
  page,
  visit,
  demo,
}) => {
  await page.setViewportSize({ width: 320, height: 568 });
  globalBannerOf(demo).current = {
    content: 'Hall B is closed, please use the doors on the harbour side. '.repeat(4),
    dismissable: true,
  };
  await visit('/demo', { firstTime: true });
  await expect(page.getByRole('contentinfo')).toContainText('Hall B is closed');
  await page.getByRole('button', { name: 'Customise' }).click();
  await expect(page.getByRole('heading', { name: 'Cookie Consent' })).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole('button', { name: 'Save Selection' })).toBeInViewport({ ratio: 1 });
});

test('on a small phone, the cookie banner doesn’t cover the login form', async ({ page, visit }) => {
  await page.setViewportSize({ width: 390, height: 664 });
  await visit('/private', { firstTime: true });
  await expect(page.getByRole('region', { name: 'Cookies' })).toBeVisible();
  await submitEmail(page, CAST.maya.email);
  await expect(field(page, 'Password')).toBeVisible();
});

test('at 300 % zoom, the cookie banner and the cookie settings can be read and used', async ({ page, visit }) => {
  await page.setViewportSize({ width: 427, height: 240 });
  await visit('/demo', { firstTime: true });
  await expect(page.getByRole('contentinfo')).toBeVisible();
  for (const [heading, answer] of [
    ['Cookies', 'Customise'],
    ['Cookie Consent', 'Accept All'],
  ] as const) {
    await expect(page.getByRole('heading', { name: heading, exact: true })).toBeInViewport({ ratio: 1 });
    await page.getByRole('button', { name: answer }).click();
  }
  await expect(page.locator('pv-cookie-banner section')).toHaveCount(0);
});

test('the cookie notice names the trackers that the organiser has added', async ({ page, visit, demo }) => {
  trackingTagsOf(demo).push({ id: 1, tag_type: 'gtag', token: 'G-HORIZON' });
  await visit('/demo', { as: CAST.maya });
  await button(page, 'Profile').click();
  await button(page, 'Cookie Consent').click();
  await page.getByText('Learn more about how we use cookies.').click();

  await expect(page.getByRole('heading', { name: '3rd party Cookies set by client' })).toBeVisible();
  await expect(page.getByRole('rowheader')).toHaveText(['Google Analytics', 'MUX', 'Google Analytics']);
});

test('the global banner is sanitised, shows changes after a sleep, and hides if dismissed or empty', async ({
  page,
  visit,
  demo,
}) => {
  const banner = page.getByRole('contentinfo');
  globalBannerOf(demo).current = {
    content: '<b>Hall B is closed.</b><a href="javascript:fail()">Why?</a><script>fail()</script>',
    dismissable: true,
  };
  await visit('/demo', { firstTime: true });
  await expect(banner).toContainText('Hall B is closed.');
  await expect(banner.locator('script, [href]')).toHaveCount(0);

  await banner.getByRole('button', { name: 'Dismiss' }).click();
  await expect(banner).toBeHidden();
  await Promise.all([page.waitForResponse(/global-banner/), page.reload()]);
  await expect(page).toHaveURL(/html$/);
  await expect(banner).toBeHidden();

  globalBannerOf(demo).current = { content: 'Please leave the building.', dismissable: false };
  await page.reload();
  await expect(banner).toHaveText('Please leave the building.');

  globalBannerOf(demo).current = { content: 'Buses leave from Gate B today.', dismissable: false };
  await suspendUntil(page, demo.inMinutes(1440));
  await expect(banner).toHaveText('Buses leave from Gate B today.');

  // The organiser's editor stores this markup when the organiser deletes the whole text.
  globalBannerOf(demo).current = { content: '<p>&nbsp;</p>', dismissable: false };
  await Promise.all([page.waitForResponse(/global-banner/), page.reload()]);
  await waitForHomePage(page);
  await expect(banner).toBeHidden();
});
