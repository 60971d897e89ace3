import { termsAcceptancesOf } from '@sandbox/features/terms/endpoints';
import { CAST } from '@sandbox/platform/cast';
import { expect, expectAccessible, test } from '../support/journey';
import { button, field } from '../support/locators';

const { maya } = CAST;

test('after a failed "Accept", the terms stay open, and "Decline" logs the user out', async ({
  page,
  visit,
  sandbox,
}) => {
  termsAcceptancesOf(sandbox.event('private')).delete(maya.id);
  sandbox.traffic.fail('/terms/agree/');
  await visit('/private', { as: maya });
  await button(page, 'Accept').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();

  await button(page, 'Decline').click();
  await expect(field(page, 'Email Address')).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem('private-auth-info'))).toBeNull();
});

test('a visitor can read the terms, and close the dialog if they fail to load', async ({ page, visit, sandbox }) => {
  const dialog = page.getByRole('dialog');
  sandbox.traffic.fail('/terms/', { times: 1 });
  await visit('/demo');
  await button(page, 'Terms & Conditions').click();
  await expect(page.getByText('There was an issue when trying to load the Terms')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Close').click();
  await expect(dialog).toBeHidden();

  await button(page, 'Terms & Conditions').click();
  await expect(page.getByRole('heading', { name: 'What we keep' })).toBeVisible();
  await expect(button(page, 'Accept')).toBeHidden();
  expect(sandbox.traffic.requests('/has-accepted/')).toEqual([]);
});
