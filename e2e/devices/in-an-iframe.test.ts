import { CAST } from '@sandbox/platform/cast';
import { expect, test } from '../support/journey';
import { button } from '../support/locators';

test('in an iframe, the app doesn’t take the focus at the start, and opens single sign-on in the whole tab', async ({
  page,
  sandbox,
}) => {
  const frame = (title: string, path: string) =>
    `<iframe title="${title}" src="${sandbox.origin}${path}" width="1300" height="800"></iframe>`;
  // Open a page of another website, and replace its content with two iframes that show the app.
  await page.goto(`${sandbox.thirdPartyOrigin}/outside/identity/sso/`);
  await page.setContent(
    `<p><input aria-label="Search" autofocus /></p>${frame('Event', '/demo')}${frame('Login', '/sso')}`,
  );
  const event = page.frameLocator('[title=Event]');
  const provider = page.frameLocator('[title=Login]').getByRole('group', { name: 'Login with Partner Pass' });
  await expect(event.getByText('See what’s on today')).toBeVisible();
  await expect(provider).toBeVisible();
  await page.clock.runFor(3000);
  await expect(page.getByRole('textbox', { name: 'Search' })).toBeFocused();
  expect(await page.evaluate(() => scrollY)).toBe(0);

  // After the first click, the browser takes some time to tell the iframe that it has the focus. So check the focus
  // only after a second click.
  await event.getByRole('link', { name: 'Agenda', exact: true }).click();
  await expect(event.getByRole('heading', { name: '10 June 2026' })).toBeVisible();
  await event.getByRole('link', { name: 'Speakers' }).click();
  await expect(event.getByText('Mateo Álvarez')).toBeVisible();
  await expect(event.getByRole('main')).toBeFocused();

  await page.getByTitle('Login').scrollIntoViewIfNeeded();
  await button(provider, 'Sign In').click();
  await page.getByRole('link', { name: `Continue as ${CAST.maya.name}` }).click();
  await expect(page).toHaveURL(/\/sso\//);
});
