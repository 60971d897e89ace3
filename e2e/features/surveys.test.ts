import type { PollAnswer } from '@features/engagement/polls/data/poll.model';
import type { Page } from '@playwright/test';
import { actionsOf, observersOf } from '@sandbox/features/actions/records';
import { moduleSurveysOf, pollResponsesOf } from '@sandbox/features/polls/records';
import { CAST } from '@sandbox/platform/cast';
import { hideTabBriefly } from '../support/clock';
import { expect, expectAccessible, PHONE, test } from '../support/journey';
import { button } from '../support/locators';

const row = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title });
const SUMMIT = 'How is your summit going?';
const NEXT = 'Go to next question';
const PREVIOUS = 'Go to previous question';
const HOME = /\/demo\/modules\/1\//;

test.use(PHONE);

test('answers from another device appear in the list and in the open survey', async ({ page, visit, demo }) => {
  const answerElsewhere = (poll: number, response: PollAnswer) =>
    pollResponsesOf(demo).push({
      ...{ poll, person: CAST.tom.id, anonymous_id: null, object_id: null },
      response_obj: { response },
    });
  await visit('/demo/modules/9/survey', { as: CAST.tom });
  await expect(row(page, SUMMIT)).toContainText('0/4');
  answerElsewhere(23, 7);
  await hideTabBriefly(page);
  await page.clock.runFor(2500);
  await expect(row(page, SUMMIT)).toContainText('1/4');

  await button(page, SUMMIT).click();
  await expect(button(page, '4 Stars')).toHaveAttribute('aria-pressed', 'false');
  answerElsewhere(21, 4);
  await hideTabBriefly(page);
  await page.clock.runFor(2500);
  await expect(button(page, '4 Stars')).toHaveAttribute('aria-pressed', 'true');
});

test('a survey can be answered forwards and backwards, resumed and completed', async ({ page, visit, sandbox }) => {
  const openSurvey = async (progress: string) => {
    await expect(row(page, SUMMIT)).toContainText(progress);
    // Wait until the app has added the page to its history, 300 ms after the last navigation.
    await page.clock.fastForward(400);
    await button(page, SUMMIT).click();
    await expect(page.getByText('1 of 5')).toBeVisible();
    await page.clock.fastForward(400);
  };
  await visit('/demo/modules/9/survey', { as: CAST.tom });
  await openSurvey('0/4');
  await expect(page).toHaveTitle(/How is your summit going/);
  await expect(button(page, NEXT)).toBeHidden();
  await button(page, '4 Stars').click();
  await expectAccessible(page);
  await button(page, 'Submit').click();
  await expect(page.getByText('You must select between 2 and 3 answers')).toBeVisible();
  expect(sandbox.traffic.requests('/submit/')[0]?.body).toEqual({
    response: 4,
    poll: 21,
    object_id: null,
    content_type: null,
  });

  await button(page, PREVIOUS).click();
  await expect(button(page, '4 Stars')).toHaveAttribute('aria-pressed', 'true');
  await button(page, PREVIOUS).click();
  await openSurvey('1/4');
  await button(page, 'Submit').click();

  for (const theme of ['Open data', 'Clean energy', 'Affordable housing']) await button(page, theme).click();
  await expect(button(page, 'Nature in the city')).toBeDisabled();
  const release = sandbox.traffic.hold('/submit/');
  await button(page, 'Submit').click();
  // The user deselects a choice and selects it again while the answer is being sent. The survey must still continue.
  const housing = button(page, 'Affordable housing');
  for (const isChosen of [false, true]) {
    await housing.press('Enter');
    await expect(housing).toHaveAttribute('aria-pressed', String(isChosen));
  }
  release();
  await expect(page.getByRole('heading', { name: 'Halfway there' })).toBeVisible();
  await button(page, 'Continue').click();
  await page.getByRole('slider').fill('9');
  await button(page, NEXT).click();

  await page.getByRole('textbox').fill('The mayor of Ghent');
  await button(page, PREVIOUS).click();
  await expect(page.getByRole('slider')).toHaveValue('9');
  await button(page, NEXT).click();
  await expect(page.getByRole('textbox')).toHaveValue('The mayor of Ghent');
  for (const name of [NEXT, 'Submit']) {
    await button(page, name).dblclick();
    await expect(page.getByText('Some answers have not been submitted')).toBeVisible();
    await button(page, 'Cancel').click();
    await expect(page.getByRole('alertdialog')).toBeHidden();
  }
  await button(page, PREVIOUS).click();
  await button(page, 'Submit').click();
  await expect(page.getByRole('textbox')).toHaveValue('The mayor of Ghent');

  sandbox.traffic.fail('/submit/', { times: 1 });
  await button(page, 'Submit').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(page.getByRole('textbox')).toHaveValue('The mayor of Ghent');
  await button(page, 'Submit').click();

  await expect(page.getByRole('heading', { name: 'Thank you!' })).toBeVisible();
  await expect(page).toHaveURL('/demo/poll/2/complete');
  await button(page, 'Continue').dblclick();
  await expect(row(page, SUMMIT)).toContainText('4/4');
});

test("a survey's last answer can be changed while it is being sent", async ({ page, visit, demo, sandbox }) => {
  const submit = async (course: string) => {
    await button(page, course).click();
    await button(page, 'Submit').click();
    await expect(button(page, 'Sending')).toBeVisible();
  };
  // The user replaces the first answer, so the organiser's action for that answer must not run. The action would open
  // another survey.
  actionsOf(demo).push({ id: 70, action: 'OPEN_SURVEY', value: '3' });
  observersOf(demo).push({ id: 70, event_type: 'CHOICE_POLL_RESPONSE', value: '411', actions: [70] });
  await visit('/demo/poll/4', { as: CAST.maya });
  const release = sandbox.traffic.hold('/submit/');
  await submit('Harbour fish stew');
  await submit('Wild mushroom pie');
  release();
  await expect(page.getByRole('heading', { name: 'Noted' })).toBeVisible();
  expect(pollResponsesOf(demo).at(-1)).toMatchObject({ poll: 41, response_obj: { response: [412] } });
});

test("a survey that a visitor opens by its URL runs the organiser's actions and ends on the home page", async ({
  page,
  visit,
  demo,
}) => {
  actionsOf(demo).push({ id: 70, action: 'OPEN_DIALOG', value: 'Thanks for taking the train!' });
  observersOf(demo).push({ id: 70, event_type: 'CHOICE_POLL_RESPONSE', value: '310', actions: [70] });
  await visit('/demo/poll/3');
  await button(page, PREVIOUS).click();
  await expect(page).toHaveURL(HOME);
  await page.goBack();
  await button(page, 'Train').click();
  await button(page, 'Submit').click();
  await expect(page.getByText('Thanks for taking the train!')).toBeVisible();

  await page.reload();
  await expect(button(page, 'Train')).toHaveAttribute('aria-pressed', 'true');
  await button(page, NEXT).click();
  await expect(page.getByText('2 of 2')).toBeVisible();
  await button(page, NEXT).click();
  await expect(page.getByText('Thank you for completing the survey')).toBeVisible();
  await button(page, 'Continue').click();
  await expect(page).toHaveURL(HOME);
});

test('the user can list the surveys that they have answered, and get them by e-mail', async ({
  page,
  visit,
  visitInSecondBrowser,
  sandbox,
}) => {
  await visit('/demo/user/surveys', { as: CAST.maya });
  await expect(row(page, 'Your journey here')).toContainText('2/2');
  await expect(row(page, SUMMIT)).toBeHidden();
  await button(page, 'Email My Surveys').click();
  await expect(page.getByText('Surveys have been sent')).toBeVisible();
  expect(sandbox.outbox.at(-1)?.body).toContain('A direct night train');

  const tom = await visitInSecondBrowser('/demo/user/surveys', { as: CAST.tom });
  await expect(tom.getByText('You have not submitted any survey answers')).toBeVisible();
  await expect(button(tom, 'Email My Surveys')).toBeDisabled();
});

test('the list shows a message if no survey matches the search, if there are no surveys, and if loading fails', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/modules/9/survey', { as: CAST.maya });
  await page.getByRole('searchbox').fill('JOURNEY');
  await expect(row(page, SUMMIT)).toBeHidden();
  await expect(row(page, 'Your journey here')).toBeVisible();
  await page.getByRole('searchbox').fill('breakfast');
  await expect(page.getByText("We can't find any results for this search")).toBeVisible();

  moduleSurveysOf(demo).length = 0;
  await page.reload();
  await expect(page.getByText('No surveys have been added yet.')).toBeVisible();

  const endFault = sandbox.traffic.fail('/pollresponses/');
  await page.reload();
  await expect(page.getByRole('heading', { name: 'Something went wrong' })).toBeVisible();
  await visit('/demo/poll/2');
  // Loading the survey removes "Try again". If the button has the focus, the focus moves to the page's main element.
  await page.getByRole('button', { name: 'Try again' }).focus();
  endFault();
  await page.clock.fastForward(30_000);
  await expect(page.getByRole('button', { name: 'Try again' })).toBeHidden();
  await expect(page.getByRole('main')).toBeFocused();
});
