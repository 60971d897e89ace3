import { devices } from '@playwright/test';
import { directLinksOf } from '@sandbox/features/event/direct-links';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { expect, PHONE, test } from '../support/journey';
import { button } from '../support/locators';
import { waitForHomePage } from '../support/navigation';

test.use({ ...PHONE, userAgent: devices['iPhone 15'].userAgent });

test('a call, a room and a document open although Safari blocks new windows outside a tap’s handler', async ({
  page,
  context,
  visit,
  sandbox,
}) => {
  await page.addInitScript(() => {
    const open = window.open.bind(window);
    const windowWithEvent: { event?: Event | undefined } = window;
    window.open = (...options) => (windowWithEvent.event?.type === 'click' ? open(...options) : null);
  });
  await visit(`/demo/modules/${MODULE_IDS.agenda}/agenda/session/211`, { as: CAST.maya });
  await button(page, 'Join Meeting').click();
  const offer = page.getByRole('button', { name: 'Ready to open' });
  const [call] = await Promise.all([context.waitForEvent('page'), offer.click()]);
  await expect(call.getByText('You have joined the call.')).toBeVisible();
  await expect(call).toHaveURL(new RegExp(`^${sandbox.meetingOrigin}/`));

  await visit(`/demo/modules/${MODULE_IDS.rooms}`);
  await page.getByRole('main').getByRole('listitem').first().click();
  await expect(page.getByText('You have joined the room.')).toBeVisible();

  await visit(`/demo/modules/${MODULE_IDS.documents}`);
  await page.getByRole('main').getByRole('listitem').first().click();
  await expect
    .poll(() => sandbox.traffic.requests('/download/')[0])
    .toMatchObject({ url: expect.stringContaining('?token='), status: 200 });
});

test('after a visit that starts with a direct link to another website, the Back button returns to the app', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const value = `${sandbox.thirdPartyOrigin}/outside/sponsors/1/`;
  findByIdOr404(directLinksOf(demo), MODULE_IDS.directLink).actions = [{ id: 1, action: 'OPEN_URL', value }];
  // Delay the app's `load` event, as slow fonts can. If the app opens another website before this event and without a
  // user's tap, the browser may replace the app's own history entry.
  const release = sandbox.fileTraffic.hold('/slow.svg');
  await page.addInitScript(() => {
    if (location.pathname.startsWith('/demo')) new Image().src = '/slow.svg';
  });
  const arrival = visit(`/demo/modules/${MODULE_IDS.directLink}`, { firstTime: true });
  // Wait with `waitForURL`, because evaluating code in the page would count as a tap.
  await page.waitForURL(value);
  release();
  await arrival;
  await page.goBack();
  await waitForHomePage(page);
});
