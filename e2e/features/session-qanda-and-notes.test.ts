import type { Page } from '@playwright/test';
import { notesOf } from '@sandbox/features/notes/records';
import { newQuestion, QANDA_IDS, qandasOf, questionsOf } from '@sandbox/features/qanda/records';
import { findByIdOr404, valueOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, test, waitForSubscribers } from '../support/journey';
import { openTab } from '../support/tabs';

const SESSION = `/demo/modules/${MODULE_IDS.agenda}/agenda/session/203`;
const button = (page: Page, name: string) => page.getByRole('tabpanel').getByRole('button', { name, exact: true });
const rows = (page: Page) => page.getByRole('tabpanel').getByRole('listitem');

test('the Q&A tab sends questions and votes, loads more questions, and keeps the text if sending fails', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  for (let stop = 1; stop <= 15; stop++) {
    const fields = {
      qanda: QANDA_IDS.streets,
      text: `What became of bus stop ${stop}?`,
      created: demo.inMinutes(-20 - stop),
    };
    questionsOf(demo).push(newQuestion(demo, fields));
  }
  // The tab must not show questions that moderators have hidden.
  Object.assign(findByIdOr404(qandasOf(demo), QANDA_IDS.streets), { is_moderated: true, display_order: 'date' });
  for (const hidden of [{ archived: true }, { is_visible: false }])
    questionsOf(demo).push(newQuestion(demo, { qanda: QANDA_IDS.streets, text: 'Who let this in?', ...hidden }));
  await visit(SESSION, { as: CAST.maya });
  await openTab(page, 'Q&A');
  const field = page.getByRole('textbox', { name: 'Write a question' });
  await button(page, 'Submit question').click();
  await field.fill('What did it cost? :)');
  await openTab(page, 'Notes');
  await openTab(page, 'Q&A');
  await expect(field).toHaveValue('What did it cost? 🙂');

  sandbox.traffic.fail(/POST .*\/questions\/$/, { times: 1 });
  await field.press('Enter');
  await expect(page.getByText('Something went wrong').first()).toBeVisible();
  await expect(field).toHaveValue('What did it cost? 🙂');
  // The sent question appears before the list has reloaded.
  const releaseList = sandbox.traffic.hold('/questions/cursor/');
  await field.press('Enter');
  await expect(rows(page).first()).toContainText('What did it cost?');
  releaseList();
  await expect(rows(page).first().getByRole('button')).toBeDisabled();
  expect(sandbox.traffic.requests(/POST .*\/questions\/$/)).toHaveLength(2);
  await waitForSubscribers(demo);
  await page.clock.fastForward(10_000);
  // The list's first page has been reloaded. The new question has pushed the page's last question onto the next page.
  await expect(rows(page)).toHaveCount(18);
  // If a further page of the list fails to load, the app retries it automatically.
  sandbox.traffic.fail('/questions/cursor/', { times: 1 });
  await rows(page).last().scrollIntoViewIfNeeded();
  await expect(button(page, 'Try again')).toBeVisible();
  await page.clock.fastForward(10_000);
  await rows(page).filter({ hasText: 'stop 15?' }).getByRole('button', { name: '0 Upvotes' }).click();
  await expect(rows(page).last()).toContainText('1 vote');
  await expect(rows(page).last().getByRole('button', { pressed: true })).toBeEnabled();
  await expect(rows(page)).toHaveCount(26);
  await expect(page.getByText('Who let this in?')).toHaveCount(0);
});

test('the Q&A tab updates votes, and adds an approved question without reloading the others', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const qanda = findByIdOr404(qandasOf(demo), QANDA_IDS.streets);
  await visit(SESSION, { as: CAST.maya });
  await waitForSubscribers(demo);
  await openTab(page, 'Q&A');
  await expect(rows(page).first()).toContainText('Shopkeepers');
  const snow = valueOr404(questionsOf(demo).find(({ text }) => text.includes('snows')));
  const row = rows(page).filter({ hasText: 'snows' });
  // A focused button keeps its accessible name, because a screen reader would read out each change.
  await row.getByRole('button', { name: '1 Upvote' }).focus();
  demo.publish('qandaquestion.update', Object.assign(snow, { num_votes: 2 }));
  await expect(row).toContainText('2 votes');
  await expect(row.getByRole('button')).toHaveAccessibleName('1 Upvote');
  await row.getByRole('button').blur();
  await expect(row.getByRole('button')).toHaveAccessibleName('2 Upvotes');
  demo.publish('qandaquestion.update', Object.assign(snow, { num_votes: 99 }));
  await expect(row).toContainText('99 votes');
  await fastForwardUntil(page, (expectNow) => expectNow(rows(page).first()).toContainText('snows'));

  await openTab(page, 'Notes');
  Object.assign(qanda, { is_moderated: true, display_order: 'date' });
  for (let stop = 1; stop <= 50; stop++) {
    const fields = { qanda: qanda.id, text: `What became of bus stop ${stop}?`, is_visible: false };
    questionsOf(demo).push(newQuestion(demo, fields));
  }
  const loads = () => sandbox.traffic.requests('/questions/cursor/').length;
  const loadsBefore = loads();
  await openTab(page, 'Q&A');
  await expect(rows(page)).toHaveCount(10);
  const hiddenQuestion = valueOr404(questionsOf(demo).findLast(({ is_visible }) => !is_visible));
  demo.publish('qandaquestion.update', Object.assign(hiddenQuestion, { is_visible: true }));
  await expect(rows(page).first()).toContainText(hiddenQuestion.text);
  await page.clock.fastForward(60_000);
  // The hidden and visible questions fill three pages, so loading all of them takes three requests.
  expect(loads() - loadsBefore).toBe(3);
});

test('the Notes tab saves automatically, and keeps the text that is typed while a save is pending', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  sandbox.traffic.fail('/me/notes/', { times: 1 });
  await visit(SESSION, { as: CAST.maya });
  await openTab(page, 'Notes');
  await expect(page.getByRole('tabpanel').getByText('Something went wrong')).toBeVisible();
  await page.clock.fastForward(10_000);
  await openTab(page, 'Q&A');
  await openTab(page, 'Notes');
  await rows(page).getByText('Trial first').click();

  const body = page.getByLabel('Write your notes here');
  const release = sandbox.traffic.hold('PATCH');
  await body.fill('Planters');
  await page.clock.fastForward(5000);
  await expect.poll(() => sandbox.traffic.requests('PATCH')).toHaveLength(1);
  await body.pressSequentially(' and paint');
  release();
  await expect(page.getByText("Successfully autosaved note: 'Trial first, consult after'").first()).toBeVisible();
  await expect(body).toHaveValue('Planters and paint');

  await page.getByRole('link', { name: 'Q&A' }).click();
  await expect.poll(() => findByIdOr404(notesOf(demo), 3).body).toBe('Planters and paint');
});

test("a new note's draft is kept after a reload, and the note can be saved and deleted", async ({
  page,
  visit,
  demo,
}) => {
  await visit(SESSION, { as: CAST.tom });
  await openTab(page, 'Notes');
  await button(page, 'New note').click();
  const title = page.getByRole('textbox', { name: 'Note title' });
  await title.fill('Micro-hubs');
  await expect(page.getByText('Unsaved Changes')).toBeVisible();
  await button(page, 'Back').click();
  await button(page, 'New note').click();
  await expect(title).toHaveValue('Micro-hubs');
  await expectAccessible(page);
  await page.getByRole('link', { name: 'Q&A' }).click();
  await expect(page.getByRole('tabpanel')).toBeHidden();
  await page.goBack();
  await expect(page.getByRole('tabpanel')).toBeVisible();
  await page.reload();
  await openTab(page, 'Notes');
  await button(page, 'Save').click();
  await expect(rows(page)).toHaveText([/Micro-hubs\s*Streets for people/]);
  expect(notesOf(demo).at(-1)).toMatchObject({ title: 'Micro-hubs', object_id: 203 });

  await button(page, 'Delete').click();
  await page.getByRole('checkbox', { name: /Micro-hubs/ }).check();
  await button(page, 'Confirm').click();
  await expect(button(page, 'Email')).toBeHidden();
  await expect(rows(page)).toHaveCount(0);
});
