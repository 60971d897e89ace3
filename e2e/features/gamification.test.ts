import type { Page } from '@playwright/test';
import { CAST } from '@sandbox/platform/cast';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';
import { button, field } from '../support/locators';
import { logIn } from '../support/login-steps';
import { navigateInApp } from '../support/navigation';

const MODULE = '/demo/modules/10/gamification';
const RIDDLE = '/demo/challenge/3';

const rows = (page: Page) => page.getByRole('main').getByRole('listitem');
const outcome = (page: Page) => page.getByRole('main').getByRole('alert');

async function answer(page: Page, code: string): Promise<void> {
  await expect(page.getByRole('main')).toContainText('Answer');
  await field(page, 'Answer').fill(code);
  await button(page, 'Submit').click();
}

async function enterCode(page: Page, code: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Enter Code' }).fill(code);
  await button(page, 'Submit').click();
}

test.describe('on a phone', () => {
  test.use(PHONE);

  test('a player browses the tabs and completes a challenge, and a double tap uses only one attempt', async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit(MODULE, { as: CAST.maya });
    await expect(rows(page)).toHaveText([/harbour riddle\s*75 Points/, /cargo bike/, /neighbourhood/]);
    await expect(button(page, 'Incomplete')).toHaveAttribute('aria-current', 'page');
    await expect(page.getByRole('definition')).toHaveText([/^\d+$/, '5 / 9', '155']);
    await expectAccessible(page);
    await button(page, 'Info').click();
    await expect(page.getByRole('heading', { name: 'The Horizon Trail' })).toBeVisible();
    await button(page, 'Incomplete').click();

    await page.getByRole('button', { name: 'Solve the harbour riddle' }).click();
    await expect(page).toHaveTitle(/Solve the harbour riddle/);
    await button(page, 'Submit').click();
    await expect(page.getByText('Required')).toBeVisible();
    await expectAccessible(page);
    const release = sandbox.traffic.hold('POST /api/apps/demo/challenges/3/code/');
    await field(page, 'Answer').fill('tide');
    await button(page, 'Submit').dblclick();
    release();

    await expect(outcome(page)).toContainText(/Congratulations!.*gained\s*75 points/s);
    await expect(page).toHaveURL('/demo/response?moduleId=10&challengeId=3');
    expect(sandbox.traffic.requests('/code/')).toHaveLength(1);
    await page.clock.fastForward(3000);
    await expect(page.getByRole('definition')).toHaveText([/^\d+$/, '6 / 9', '230']);

    await page.goBack();
    await expect(page.getByText('Challenge Completed')).toBeVisible();
    await expect(page.getByText(/Completed on 10 June 2026, 10:1\d AM/)).toBeVisible();
    await page.goBack();
    await button(page, 'Complete').click();
    await expect(rows(page)).toHaveCount(6);
  });

  test("the leaderboard marks the player's row, and scrolls both ways with at most two loaded pages", async ({
    page,
    visit,
  }) => {
    await visit(`${MODULE}/leaderboard`, { as: CAST.maya });
    await expect(rows(page)).toHaveCount(25);
    await expect(rows(page).filter({ has: page.getByRole('img', { name: 'This is you' }) })).toContainText(
      'Maya Okafor',
    );

    await rows(page).last().scrollIntoViewIfNeeded();
    await expect(rows(page)).toHaveCount(50);
    await rows(page).last().scrollIntoViewIfNeeded();
    await expect(rows(page).first()).toHaveText(/^26\D/);
    await expect(rows(page).filter({ hasText: /^50\D/ })).toBeInViewport();

    await rows(page).first().scrollIntoViewIfNeeded();
    await expect(rows(page).first()).toHaveText(/^1\D/);
    await expect(rows(page)).toHaveCount(50);

    await rows(page).filter({ hasText: 'Maya Okafor' }).getByRole('button', { name: 'View profile' }).click();
    await expect(page).toHaveURL('/demo/people/1');
  });
});

test('a failed request, a wrong answer and the last attempt each show their own result', async ({
  page,
  visit,
  sandbox,
}) => {
  await visit(RIDDLE, { as: CAST.tom });
  sandbox.traffic.fail('POST /api/apps/demo/challenges/3/code/', { times: 1 });
  await answer(page, 'tide');
  await expect(outcome(page)).toContainText("We didn't catch your answer");
  await page.goBack();

  for (const attemptsLeft of ['3 Attempts Left', '2 Attempts Left']) {
    await expect(page.getByText(attemptsLeft)).toBeVisible();
    await answer(page, 'ferry');
    await expect(outcome(page)).toContainText('INCORRECT!');
    await page.clock.fastForward(5000);
    await expectAccessible(page);
    await button(page, 'Try again').click();
    await expect(field(page, 'Answer')).toBeEmpty();
  }

  await expect(page.getByText('1 Attempt Left')).toBeVisible();
  await answer(page, 'seagull');
  await expect(outcome(page)).toContainText('Attempt Limit Exceeded');
  await page.clock.fastForward(3000);
  await expect(page.getByText('You have no more attempts left')).toBeVisible();
  await expect(page.getByText('75 Points Missed')).toBeVisible();
  await expect(field(page, 'Answer')).toBeHidden();
});

test('a module-wide code can be retried until it is right, and updates the podium in another browser', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  const tom = await visitInSecondBrowser(`${MODULE}/leaderboard`, { as: CAST.tom });
  const podium = rows(tom).first();
  await expect(podium.getByRole('button', { name: 'View profile' })).toHaveCount(3);
  await expect(rows(tom).nth(1)).toHaveText(/^4\D/);
  await expect(podium).not.toContainText('Maya');
  await waitForSubscribers(demo);

  await visit(MODULE, { as: CAST.maya });
  await button(page, 'Enter Code').click();
  await expect(page.getByRole('textbox', { name: 'Enter Code' })).toBeFocused();
  await enterCode(page, ' lighthouse ');
  await expect(page.getByRole('heading', { name: 'INCORRECT!' })).toBeVisible();
  expect(sandbox.traffic.requests('/try-code/')).toMatchObject([{ body: { code: ' lighthouse ' } }]);
  await button(page, 'Try again').click();
  await expect(page.getByRole('textbox', { name: 'Enter Code' })).toBeEmpty();
  await enterCode(page, 'BEACON');
  await expect(page.getByText('100 points')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Continue').click();

  await fastForwardUntil(tom, (expectNow) => expectNow(podium).toContainText(/Maya Okafor\s*255 Points/));
  await expect(page.getByRole('definition')).toHaveText([/^\d+$/, '6 / 9', '255']);

  sandbox.traffic.fail('POST /api/apps/demo/modules/10/challenge/try-code/', { status: 400 });
  await button(page, 'Enter Code').click();
  await enterCode(page, 'PEDAL');
  await expect(outcome(page)).toContainText("We didn't catch your answer");
  await button(page, 'All Challenges').click();
  await expect(page).toHaveURL(`${MODULE}/incomplete`);
});

test('a late result appears as a toast on the page that the user has opened meanwhile', async ({
  page,
  visit,
  sandbox,
}) => {
  const toast = page.locator('pv-notification');
  const openSurveys = async () => {
    await page.getByRole('link', { name: 'Surveys' }).click();
    await expect(page).toHaveURL(/survey$/);
  };
  await visit(RIDDLE, { as: CAST.maya });
  const releaseResponse = sandbox.traffic.hold('POST /api/apps/demo/challenges/3/code/');
  await answer(page, 'tide');
  await openSurveys();
  releaseResponse();
  await expect(toast).toContainText('You have completed a challenge and gained 75 points');

  await visit(MODULE);
  await button(page, 'Enter Code').click();
  sandbox.traffic.fail('/try-code/', { times: 1 });
  const releaseCode = sandbox.traffic.hold('/try-code/');
  await enterCode(page, 'BEACON');
  await openSurveys();
  releaseCode();
  await expect(toast).toContainText("We didn't catch your answer");
  await expect(page).toHaveURL(/survey$/);
  await expect(page.getByRole('searchbox')).toBeVisible();

  // If a code fails while the user is entering the next code, a toast reports the failure, and the next code stays in
  // the field.
  await visit(MODULE);
  await button(page, 'Enter Code').click();
  sandbox.traffic.fail('/try-code/', { times: 1 });
  const releaseFirst = sandbox.traffic.hold('/try-code/');
  await enterCode(page, 'BEACON');
  await page.clock.fastForward(30_000);
  await button(page, 'Enter Code').click();
  await page.getByRole('textbox').fill('PEDAL');
  releaseFirst();
  await expect(toast).toContainText("We didn't catch your answer");
  await expect(page.getByRole('textbox')).toHaveValue('PEDAL');
});

test('while a code is being submitted, the user can answer another challenge', async ({ page, visit, sandbox }) => {
  await visit(RIDDLE, { as: CAST.tom });
  const release = sandbox.traffic.hold('POST /api/apps/demo/challenges/3/code/');
  await answer(page, 'tide');
  await expect(button(page, 'Submit')).toHaveAttribute('aria-busy', 'true');
  await navigateInApp(page, '/demo/challenge/4');
  await expect(page.getByRole('heading', { name: 'Find the rooftop garden' })).toBeVisible();
  await answer(page, 'canopy');
  await expect(outcome(page)).toContainText(/Congratulations!.*gained\s*50 points/s);
  release();
  await expect(page.locator('pv-notification')).toContainText('You have completed a challenge and gained 75 points');
});

test('a visitor logs in from the module page and returns to it', async ({ page, visit, sandbox }) => {
  await visit(`${MODULE}/complete`);
  await expect(page.getByText("You haven't completed any challenges.")).toBeVisible();
  expect(sandbox.traffic.requests('/my-progress/')).toEqual([]);
  await button(page, 'Enter Code').click();
  await expect(page.getByRole('textbox')).toBeHidden();
  await page.locator('ion-modal').getByRole('button', { name: 'Log In To Play' }).click();
  await logIn(page, CAST.maya.email);
  await expect(page).toHaveURL(`${MODULE}/complete`);
  await expect(page.getByText('5 / 9')).toBeVisible();
});

for (const status of [401, 403]) {
  test(`a visitor can open a challenge although the request for attempts is rejected (${status})`, async ({
    page,
    visit,
    sandbox,
  }) => {
    sandbox.traffic.fail('/challenge-attempts/', { status });
    await visit(RIDDLE);
    await expect(page.getByText('Log in to answer this challenge')).toBeVisible();
    await expect(page).toHaveURL(RIDDLE);
  });
}

test('if the server rejects a code with a 401 response, the app offers the login', async ({ page, visit, sandbox }) => {
  await visit(`${RIDDLE}?moduleId=10`, { as: CAST.tom });
  sandbox.traffic.fail('POST /api/apps/demo/challenges/3/code/', { status: 401 });
  await answer(page, 'tide');
  await expect(outcome(page)).toContainText('you must log into the app first');
  await expect(button(page, 'Log In To Play')).toBeVisible();
});

test('a challenge that failed to load reloads on return, and an empty result page redirects to the home page', async ({
  page,
  visit,
  sandbox,
}) => {
  const failure = page.getByRole('main').getByRole('heading', { name: /wrong/i });
  const endFault = sandbox.traffic.fail('GET /api/apps/demo/challenges/');
  await visit(RIDDLE);
  await expect(failure).toBeVisible();
  await page.getByRole('link', { name: 'Challenges' }).click();
  await expect(button(page, 'Incomplete')).toBeVisible();
  await expect(failure).toBeVisible();

  endFault();
  await page.goBack();
  await expect(page.getByText('Log in to answer this challenge')).toBeVisible();

  await visit('/demo/response');
  await expect(page).toHaveURL(/\/demo\/modules\/1\//);
});
