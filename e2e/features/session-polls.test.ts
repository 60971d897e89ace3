import { sessionsOf } from '@sandbox/features/agenda/records';
import { updateLivePollGroup, pollGroupsOf, pollResponsesOf } from '@sandbox/features/polls/records';
import { findByIdOr404, valueOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { expect, expectAccessible, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { navigateInApp } from '../support/navigation';
import { openTab } from '../support/tabs';

const keynoteId = (event: SandboxEvent) => valueOr404(sessionsOf(event).find(({ livepoll }) => livepoll === 1)).id;
const keynotePage = (event: SandboxEvent) => `/demo/modules/2/agenda/session/${keynoteId(event)}`;

test('the Poll tab sends answers and proxy votes, and shows a dot when the next poll opens', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit(keynotePage(demo), { as: CAST.priya });
  await waitForSubscribers(demo);
  await openTab(page, 'Poll');
  await button(page, 'Free buses').click();
  await button(page, 'Submit').click();
  await expect(page.getByText('Response submitted!')).toBeVisible();
  expect(sandbox.traffic.requests('/submit/')[0]?.body).toEqual({
    response: [513],
    poll: 51,
    object_id: keynoteId(demo),
    content_type: 'session',
  });

  await button(page, 'Cast them now').click();
  const proxyChoice = (name: string) => page.locator('pv-poll-proxy-votes').getByRole('button', { name });
  await proxyChoice('Wider pavements').click();
  await button(page, 'Next').click();
  await proxyChoice('Free buses').click();
  await page.setViewportSize({ width: 820, height: 1180 });
  await expect(page.getByRole('tab', { selected: true })).toHaveText(/Content/);
  await openTab(page, 'Poll');
  await expect(proxyChoice('Free buses')).toHaveAttribute('aria-pressed', 'true');
  await button(page, 'Next').click();
  await button(page, 'Submit answers').click();
  await expect(page.getByText('Proxy votes have been cast successfully')).toBeVisible();
  expect(sandbox.traffic.requests('/submit-proxy/')[0]?.body).toEqual({ poll: 51, responses: [[510], [513]] });
  await expect(button(page, 'Free buses')).toHaveAttribute('aria-pressed', 'true');
  await expectAccessible(page);

  await openTab(page, 'Feedback');
  updateLivePollGroup(demo, 1, { object_id: 54 });
  await expect(page.getByRole('tab', { name: 'Poll' }).locator('.dot')).toBeVisible();
  await openTab(page, 'Poll');
  await expect(page.getByRole('heading', { name: 'How safe do you feel cycling where you live?' })).toBeVisible();
});

test("the Feedback tab loads after a failure, and keeps the user's step and draft when they switch tabs", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  sandbox.traffic.fail('/pollgroups/1/', { times: 1 });
  await visit(keynotePage(demo), { as: CAST.tom });
  await openTab(page, 'Feedback');
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  await openTab(page, 'Poll');
  await openTab(page, 'Feedback');

  await button(page, '5 Stars').click();
  await button(page, 'Submit').click();
  await expect(page.getByText('2 of 3')).toBeVisible();
  expect(sandbox.traffic.requests('/submit/')[0]?.body).toMatchObject({
    object_id: keynoteId(demo),
    content_type: 'session',
  });
  await openTab(page, 'Poll');
  await openTab(page, 'Feedback');
  await button(page, 'Go to next question').click();
  await page.getByRole('textbox').fill('School streets');
  // When the user rotates a tablet, the page selects its "Content" tab.
  await page.setViewportSize({ width: 820, height: 1180 });
  await expect(page.getByRole('tab', { selected: true })).toHaveText(/Content/);
  await openTab(page, 'Feedback');
  await expect(page.getByRole('textbox')).toHaveValue('School streets');
  await button(page, 'Submit').click();
  await expect(page.getByText('The speakers read every comment.')).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Poll' }).locator('.dot')).toBeHidden();
  expect(sandbox.traffic.requests('/pollgroups/1/')).toHaveLength(2);
});

test('two sessions with the same survey store separate ratings, and an edited rating updates its session', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const rate = async (stars: number) => {
    await button(page, `${stars} Stars`).click();
    await button(page, 'Submit').click();
    await expect(page.getByText('2 of 3')).toBeVisible();
  };
  const ratings = () =>
    pollResponsesOf(demo)
      .filter(({ poll }) => poll === 11)
      .map(({ object_id, response_obj }) => [object_id, response_obj.response]);
  await visit(keynotePage(demo), { as: CAST.tom });
  await openTab(page, 'Feedback');
  await rate(2);

  // The response for the first session arrives when the next session is open.
  const release = sandbox.traffic.hold('/submit/');
  await button(page, 'Too basic').click();
  await button(page, 'Submit').click();
  await navigateInApp(page, '/demo/modules/2/agenda/session/202');
  await openTab(page, 'Feedback');
  await page.clock.fastForward(10_000);
  const stars = button(page, '2 Stars');
  await expect(stars).toHaveAttribute('aria-pressed', 'false');
  release();
  await expect.poll(() => sandbox.traffic.requests('/submit/').at(-1)?.status).toBe(201);
  await expect(stars).toHaveAttribute('aria-pressed', 'false');
  await rate(4);
  expect(ratings()).toEqual([
    [keynoteId(demo), 2],
    [202, 4],
  ]);

  await navigateInApp(page, '/demo/user/surveys');
  await button(page, 'Session feedback').click();
  await expect(button(page, '4 Stars')).toHaveAttribute('aria-pressed', 'true');
  await rate(5);
  expect(ratings()).toEqual([
    [keynoteId(demo), 2],
    [202, 5],
  ]);
});

test("a visitor's failed rating shows an error, even after the same rating of another session", async ({
  page,
  visit,
  sandbox,
}) => {
  const rate = async () => {
    await button(page, '2 Stars').click();
    await button(page, 'Submit').click();
  };
  await visit('/demo/modules/2/agenda/session/202');
  await openTab(page, 'Feedback');
  await rate();
  await expect(page.getByText('2 of 3')).toBeVisible();
  await navigateInApp(page, '/demo/modules/2/agenda/session/203');
  await openTab(page, 'Feedback');
  sandbox.traffic.fail('/submit/', { status: 504 });
  await rate();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(page.getByText('1 of 3')).toBeVisible();
});

test('the Feedback tab asks visitors to log in if its survey requires that', async ({ page, visit, demo }) => {
  findByIdOr404(pollGroupsOf(demo), 1).login_required = true;
  await visit(keynotePage(demo));
  await openTab(page, 'Feedback');
  await expect(page.getByText('You must be logged in to complete this survey')).toBeVisible();
});
