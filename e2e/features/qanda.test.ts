import type { Page } from '@playwright/test';
import { newQuestion, QANDA_IDS, qandasOf, questionsOf } from '@sandbox/features/qanda/records';
import { findByIdOr404, valueOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, PHONE, test, waitForSubscribers } from '../support/journey';

const LIST = `/demo/modules/${MODULE_IDS.qanda}/qanda`;
const board = (id: number) => `/demo/qanda/${id}`;
const card = (page: Page, text: string) => page.getByRole('main').getByRole('listitem').filter({ hasText: text });
const askButton = (page: Page) => page.getByRole('button', { name: 'Ask A Question' });
const field = (page: Page) => page.getByRole('textbox', { name: 'Type a question' });
const submit = (page: Page) => page.getByRole('button', { name: 'Submit', exact: true });

async function ask(page: Page, text: string) {
  await askButton(page).click();
  await field(page).fill(text);
  await submit(page).dblclick();
}

test('a question and a vote appear in another browser', async ({ page, visit, visitInSecondBrowser, demo }) => {
  await visit(LIST, { as: CAST.maya });
  await page.getByRole('searchbox').fill('STREETS');
  await expect(page.getByRole('main').getByRole('listitem')).toHaveCount(1);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Streets for people' }).click();
  await expect(page).toHaveTitle(/Streets for people/);
  const visitor = await visitInSecondBrowser(board(QANDA_IDS.streets));
  await expect(card(visitor, 'Shopkeepers')).toBeVisible();
  await waitForSubscribers(demo, { browsers: 2 });

  await ask(page, 'What did it cost?');
  await expect(card(page, 'What did it cost?').getByRole('button')).toBeDisabled();
  await expect(card(visitor, 'What did it cost?')).toContainText('Maya Okafor');

  await card(visitor, 'What did it cost?').getByRole('button', { name: 'Up-vote question' }).dblclick();
  await expect(card(page, 'What did it cost?').getByLabel('1 vote', { exact: true })).toBeVisible();
  await expect(page.getByRole('main').getByRole('listitem').first()).toContainText('Shopkeepers');
  await visitor.reload();
  await expect(card(visitor, 'What did it cost?').getByRole('button')).toBeDisabled();
});

test('in a moderated Q&A, only its author sees a question until it is approved', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
}) => {
  await visit(board(QANDA_IDS.openData));
  await ask(page, 'Who audits the sensors?');
  await expect(card(page, 'Who audits')).toBeVisible();
  const tom = await visitInSecondBrowser(board(QANDA_IDS.openData), { as: CAST.tom });
  await expect(card(tom, 'footfall')).toBeVisible();
  await expect(card(tom, 'Who audits')).toBeHidden();
  await waitForSubscribers(demo, { browsers: 2 });

  const question = questionsOf(demo).find(({ is_visible }) => !is_visible);
  demo.publish('qandaquestion.update', Object.assign(question ?? {}, { is_visible: true }));
  await expect(card(tom, 'Who audits')).toBeVisible();

  demo.publish(
    'qandasession.update',
    Object.assign(findByIdOr404(qandasOf(demo), QANDA_IDS.openData), { login_required: true }),
  );
  await expect(page.getByText('you must log into the app first')).toBeVisible();
  await expect(askButton(page)).toBeHidden();
  await expectAccessible(page);
  await page.getByRole('main').getByRole('button', { name: 'Log in' }).click();
  await expect(page).toHaveURL(/\/login/);
});

test('continuous questions and votes appear immediately, with few requests', async ({ page, visit, demo, sandbox }) => {
  const first = newQuestion(demo, {
    qanda: QANDA_IDS.organisers,
    text: 'Where is the exit?',
    created: demo.inMinutes(-1),
  });
  questionsOf(demo).push(first);
  await visit(board(QANDA_IDS.organisers));
  await expect(card(page, 'exit?')).toBeVisible();
  await waitForSubscribers(demo);

  demo.platform.realtime.publish(demo.name, 'qandaquestion.update', '{not json');
  // Measure the time on the page's mocked clock, which controls the delay between reloads, and may be slower than the
  // real clock.
  const pageSeconds = () => page.evaluate(() => performance.now() / 1000);
  const reloadCount = () => sandbox.traffic.requests('/questions/cursor/').length;
  const countBefore = reloadCount();
  const secondsBefore = await pageSeconds();
  for (let stand = 1; stand <= 15; stand++) {
    const question = newQuestion(demo, { qanda: QANDA_IDS.organisers, text: `Where is stand ${stand}?` });
    questionsOf(demo).push(question);
    demo.publish('qandaquestion.create', question);
    for (let vote = 1; vote <= 20; vote++) {
      demo.publish('qandaquestion.update', Object.assign(first, { num_votes: first.num_votes + 1 }));
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
  }
  // The user hasn't scrolled down, so new questions must appear in the viewport.
  await expect(card(page, 'stand 15?')).toBeInViewport();
  await expect(card(page, 'exit?').getByLabel('300 votes')).toBeAttached();
  const reloads = reloadCount() - countBefore;
  const seconds = (await pageSeconds()) - secondsBefore;
  // Joining the realtime channel may cause one more reload.
  expect(reloads, `reloads in ${seconds} s`).toBeLessThanOrEqual(1 + seconds / 10);
});

test('a Q&A is sorted again once voting pauses, without moving the questions that the user is reading', async ({
  page,
  visit,
  demo,
}) => {
  for (let stop = 1; stop <= 8; stop++)
    questionsOf(demo).push(newQuestion(demo, { qanda: QANDA_IDS.streets, text: `What became of bus stop ${stop}?` }));
  await visit(board(QANDA_IDS.streets));
  await expect(card(page, 'Shopkeepers')).toBeVisible();
  await waitForSubscribers(demo);
  const riseToTop = async (text: string) => {
    const question = valueOr404(questionsOf(demo).find((other) => other.text.includes(text)));
    const highestCount = Math.max(...questionsOf(demo).map(({ num_votes }) => num_votes));
    demo.publish('qandaquestion.update', Object.assign(question, { num_votes: highestCount + 1 }));
    await expect(card(page, text).getByLabel(`${highestCount + 1} votes`)).toBeAttached();
    const first = page.getByRole('main').getByRole('listitem').first();
    await fastForwardUntil(page, (expectNow) => expectNow(first).toContainText(text));
  };
  await riseToTop('bus stop 1?');
  await expect(card(page, 'bus stop 1?')).toBeInViewport();

  await page.mouse.move(800, 500);
  await page.mouse.wheel(0, 300);
  await expect(card(page, 'bus stop 1?')).not.toBeInViewport();
  const topOfSecond = async () => (await card(page, 'ambulance').boundingBox())?.y ?? NaN;
  const top = await topOfSecond();
  await riseToTop('bus stop 2?');
  expect(await topOfSecond()).toBeCloseTo(top, -1);
  await page.getByRole('heading', { name: 'Streets for people' }).scrollIntoViewIfNeeded();
});

test('a long list scrolls both ways with at most two loaded pages', async ({ page, visit, demo }) => {
  for (let number = 1; number <= 70; number++) {
    const fields = { qanda: QANDA_IDS.organisers, text: `Where is stand ${number}?`, created: demo.inMinutes(-number) };
    questionsOf(demo).push(newQuestion(demo, fields));
  }
  await visit(board(QANDA_IDS.organisers));
  const rows = page.getByRole('main').getByRole('listitem');

  for (const [distance, stand] of [
    [1500, 70],
    [-1500, 1],
  ] as const) {
    await expect(async () => {
      await page.mouse.move(800, 500);
      await page.mouse.wheel(0, distance);
      await expect(card(page, `stand ${stand}?`)).toBeAttached({ timeout: 300 });
    }).toPass({ intervals: [0] });
    expect(await rows.count()).toBeLessThanOrEqual(40);
  }
  await page.getByRole('heading', { name: 'Questions for the organisers' }).scrollIntoViewIfNeeded();
});

test('a Q&A with mostly answered questions loads pages until it finds open questions, and each page once', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  for (let number = 1; number <= 120; number++) {
    const fields = { text: `Where is stand ${number}?`, created: demo.inMinutes(-number), answered: number % 30 !== 0 };
    questionsOf(demo).push(newQuestion(demo, { qanda: QANDA_IDS.organisers, ...fields }));
  }
  await visit(board(QANDA_IDS.organisers));
  for (const stand of [30, 120]) await expect(card(page, `stand ${stand}?`)).toBeVisible();
  // Count only requests with a cursor. Joining the realtime channel reloads the first page, whose request has no
  // cursor.
  const pages = sandbox.traffic.requests('cursor=after').map(({ url }) => url);
  expect(pages.length).toBeGreaterThan(0);
  expect(pages).toEqual([...new Set(pages)]);
});

test('a list that fails to load shows an error, and an unknown Q&A opens the not-found page', async ({
  page,
  visit,
  sandbox,
}) => {
  sandbox.traffic.fail(/demo\/qanda\/$/);
  await visit(LIST);
  await expect(page.getByRole('main').getByText('Something went wrong')).toBeVisible();
  await visit(board(99));
  await expect(page).toHaveURL(/\/404/);
});

test.describe('on a phone', () => {
  test.use(PHONE);

  test('a question that is being sent appears in the list and in the form, even if the response is late', async ({
    page,
    visit,
    sandbox,
  }) => {
    const question = page.getByText('Who sweeps the snow?');
    await visit(board(QANDA_IDS.streets), { as: CAST.maya });
    const release = sandbox.traffic.hold(/POST .*\/questions\/$/);
    await ask(page, 'Who sweeps the snow?');
    await expect(page.getByRole('dialog')).toBeHidden();
    await expect(question).toBeVisible();
    await expect(page.getByRole('img', { name: 'Sending' })).toBeVisible();
    await askButton(page).click();
    await expect(page.locator('ion-modal').getByText('Who sweeps the snow?')).toBeVisible();
    await expect(field(page)).toHaveValue('');
    await expectAccessible(page);

    await page.clock.fastForward(45_000);
    await expect(field(page)).toHaveValue('');
    release();
    await expect(page.getByRole('img', { name: 'Sending' })).toHaveCount(0);
    await page.keyboard.press('Escape');
    await expect(card(page, 'Who sweeps the snow?')).toHaveCount(1);
  });

  test('a rejected question keeps its text, and reaching the question limit disables the button', async ({
    page,
    visit,
    sandbox,
  }) => {
    await visit(board(QANDA_IDS.mayors), { as: CAST.maya });
    await askButton(page).click();
    await expect(page.getByText('You can submit only one question.')).toBeVisible();
    await field(page).fill('?'.repeat(513));
    await expect(page.getByText('the limit of 512 characters')).toBeVisible();
    await expect(submit(page)).toBeDisabled();
    await expectAccessible(page);

    sandbox.traffic.fail(/POST .*\/questions\/$/, { status: 400, body: { detail: 'Questions are paused.' }, times: 1 });
    await field(page).fill('What keeps you awake?');
    await submit(page).click();
    await expect(page.getByText('Questions are paused.').first()).toBeVisible();
    await expect(page.getByRole('dialog')).toBeHidden();
    await askButton(page).click();
    await expect(field(page)).toHaveValue('What keeps you awake?');
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toBeHidden();
    await askButton(page).click();
    await expect(field(page)).toHaveValue('What keeps you awake?');
    await submit(page).click();
    await expect(page.getByRole('button', { name: 'Question limit reached' })).toBeDisabled();
  });
});
