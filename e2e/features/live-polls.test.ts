import { sessionsOf } from '@sandbox/features/agenda/records';
import {
  updateLivePollGroup,
  livePollingModuleOf,
  pollById,
  pollResponsesOf,
  voteAllowancesOf,
} from '@sandbox/features/polls/records';
import { valueOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import { fastForwardUntil } from '../support/clock';
import { expect, expectAccessible, test, waitForSubscribers } from '../support/journey';
import { button } from '../support/locators';
import { openTab } from '../support/tabs';

const SUBMIT = 'POST /api/apps/demo/pollresponses/submit/';
const NOT_SENT = 'Some answers have not been submitted.';

test('a live poll shows each kind of question and message as the presenter selects it', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/live-polling/1?sessionId=40&contentType=session', { as: CAST.maya });
  await waitForSubscribers(demo);
  await expect(page).toHaveTitle(/Streets for people/);
  await expect(button(page, 'Submit')).toBeDisabled();
  await button(page, 'Free buses').click();
  await button(page, 'Wider pavements').click();
  await expectAccessible(page);
  await button(page, 'Submit').click();
  await expect(page.getByText('Response submitted!')).toBeVisible();
  expect(sandbox.traffic.requests(SUBMIT)[0]?.body).toEqual({
    response: [510],
    poll: 51,
    object_id: 40,
    content_type: 'session',
  });

  updateLivePollGroup(demo, 1, { object_id: 52 });
  await page.getByRole('textbox').fill('x'.repeat(141));
  await expect(page.getByText('141 / 140')).toBeVisible();
  await expect(button(page, 'Submit')).toBeDisabled();

  updateLivePollGroup(demo, 1, { content_type: 'pollintermission' });
  await expect(page.getByRole('heading', { name: 'Eyes on the stage' })).toBeVisible();

  updateLivePollGroup(demo, 1, { content_type: 'poll', object_id: 53 });
  await expect(page.getByRole('slider')).toHaveValue('1');
  // The button must be disabled. Otherwise, a late tap on the previous question's button would submit the lowest
  // rating.
  await expect(button(page, 'Submit')).toBeDisabled();
  await page.getByRole('slider').click({ position: { x: 2, y: 10 } });
  await button(page, 'Submit').click();
  await expect.poll(() => sandbox.traffic.requests(SUBMIT)[1]?.body).toMatchObject({ response: 1, poll: 53 });

  updateLivePollGroup(demo, 1, { object_id: 51 });
  await button(page, 'Free buses').click();
  await expect(button(page, 'Wider pavements')).toHaveAttribute('aria-pressed', 'false');
  updateLivePollGroup(demo, 1, { can_answer: false });
  await expect(button(page, 'Closed')).toBeDisabled();
  await expect(button(page, 'Wider pavements')).toHaveAttribute('aria-pressed', 'true');
  await expect(button(page, 'Free buses')).toHaveAttribute('aria-pressed', 'false');
  updateLivePollGroup(demo, 1, { can_answer: true });
  await expect(button(page, 'Free buses')).toHaveAttribute('aria-pressed', 'true');

  await page.request.post(`${sandbox.apiOrigin}/outside/presenter/demo/1?press=6`);
  await expect(page.getByRole('main').getByText('No polls are currently active')).toBeVisible();
});

test('a text answer is kept when the question is edited and when sending fails', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  updateLivePollGroup(demo, 1, { object_id: 52 });
  await visit('/demo/live-polling/1');
  await waitForSubscribers(demo);
  await page.getByRole('textbox').pressSequentially('Quiet ');

  demo.publish('poll.update', Object.assign(pollById(demo, 52), { title: 'Describe your dream street' }));
  const heading = page.getByRole('heading', { name: 'Describe your dream street' });
  await fastForwardUntil(page, (expectNow) => expectNow(heading).toBeVisible());
  await page.keyboard.type('and green');

  sandbox.traffic.fail(SUBMIT, { times: 1 });
  await button(page, 'Submit').click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await button(page, 'Submit').click();
  await expect(page.getByText('Response submitted!')).toBeVisible();
  await page.reload();
  await expect(page.getByRole('textbox')).toHaveValue('Quiet and green');
});

test('an unsent answer is restored when its question or its page opens again', async ({ page, visit, demo }) => {
  const expectChosen = (name: string, chosen: boolean, expectNow = expect) =>
    expectNow(button(page, name)).toHaveAttribute('aria-pressed', String(chosen));
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await waitForSubscribers(demo);
  await button(page, 'Free buses').click();
  const breaks = [{ object_id: 54 }, { content_type: 'pollintermission', object_id: 52 }, { object_id: null }] as const;
  for (const change of breaks) {
    updateLivePollGroup(demo, 1, change);
    await expect(button(page, 'Free buses')).toBeHidden();
    updateLivePollGroup(demo, 1, { content_type: 'poll', object_id: 51 });
    await expectChosen('Free buses', true);
  }
  await page.reload();
  await expectChosen('Free buses', true);
  await expect(page.getByText(NOT_SENT)).toBeVisible();
  await waitForSubscribers(demo);

  await button(page, 'Submit').click();
  await expect(page.getByText('Response submitted!')).toBeVisible();
  await expectChosen('Free buses', true);
  await expect(page.getByText(NOT_SENT)).toBeHidden();

  // The user changes the answer on another device. Then the organiser deletes all answers.
  const answer = valueOr404(pollResponsesOf(demo).find(({ poll }) => poll === 51));
  answer.response_obj.response = [510];
  demo.publish('pollresponse.update', answer);
  await fastForwardUntil(page, (expectNow) => expectChosen('Wider pavements', true, expectNow));
  await expectChosen('Free buses', false);
  pollResponsesOf(demo).length = 0;
  demo.publish('pollresponse.delete', answer);
  await fastForwardUntil(page, (expectNow) => expectChosen('Wider pavements', false, expectNow));
  await expect(button(page, 'Submit')).toBeDisabled();
});

test('a changed vote is sent after the pending vote, and only the last vote is confirmed', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const vote = async (choice: string) => {
    await button(page, choice).click();
    await expect(page.getByText(NOT_SENT)).toBeVisible();
    await button(page, 'Submit').dblclick();
    await expect(button(page, 'Sending')).toBeVisible();
    await expect(page.getByText(NOT_SENT)).toBeHidden();
  };
  const stored = () => pollResponsesOf(demo).find(({ poll }) => poll === 51)?.response_obj.response;
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await waitForSubscribers(demo);
  const releaseFirst = sandbox.traffic.hold(SUBMIT);
  await vote('Wider pavements');
  await vote('Free buses');
  const releaseSecond = sandbox.traffic.hold(SUBMIT);
  releaseFirst();
  await expect.poll(() => sandbox.traffic.requests(SUBMIT)).toHaveLength(2);
  expect(stored()).toEqual([510]);
  await expect(page.locator('pv-notification')).toHaveCount(0);
  await expect(button(page, 'Sending')).toBeVisible();
  releaseSecond();
  await expect(page.getByText('Response submitted!')).toBeVisible();
  expect(stored()).toEqual([513]);

  // The user selects another choice before the vote is stored, so no toast confirms the vote. Then the staff close the
  // question before the user's last vote arrives.
  await page.clock.fastForward(7000);
  const releaseThird = sandbox.traffic.hold(SUBMIT);
  await vote('Wider pavements');
  await button(page, 'More trees and shade').click();
  releaseThird();
  await expect.poll(stored).toEqual([510]);
  await expect(page.getByText(NOT_SENT)).toBeVisible();
  const releaseLast = sandbox.traffic.hold(SUBMIT);
  await button(page, 'Submit').click();
  await expect(page.locator('pv-notification')).toHaveCount(0);
  updateLivePollGroup(demo, 1, { can_answer: false });
  await expect(button(page, 'Closed')).toBeVisible();
  await expect(page.getByText('Sending')).toBeVisible();
  releaseLast();
  await expect(page.getByText('This poll has closed.')).toBeVisible();
  await button(page, 'Ok').click();
  await expect(button(page, 'Wider pavements')).toHaveAttribute('aria-pressed', 'true');
});

test('proxy votes are kept during a break, a reload and a failure, and are cast once', async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/live-polling/2', { as: CAST.maya });
  await waitForSubscribers(demo);
  await button(page, 'Abstain').click();
  await expect(page.getByText('You have 3 proxy votes to cast')).toBeVisible();
  await button(page, 'Cast them now').click();
  await expect(button(page, 'Next')).toBeDisabled();
  await button(page, 'For').click();
  await button(page, 'Next').dblclick();

  demo.publish('poll.update', Object.assign(pollById(demo, 71), { title: 'Adopt the charter?' }));
  const heading = page.getByRole('heading', { name: 'Adopt the charter?' });
  await fastForwardUntil(page, (expectNow) => expectNow(heading).toBeVisible());
  await expect(page.getByText('2 of 3')).toBeVisible();
  await button(page, 'Against').click();
  updateLivePollGroup(demo, 2, { object_id: null });
  await expect(page.getByRole('main').getByText('No polls are currently active')).toBeVisible();
  await page.reload();
  updateLivePollGroup(demo, 2, { object_id: 71 });
  await expect(page.getByText('2 of 3')).toBeVisible();
  await expectAccessible(page);

  sandbox.traffic.fail('/submit-proxy/', { times: 1 });
  const submitTwoOfThree = async () => {
    await button(page, 'Submit answers').click();
    await button(page, 'Confirm').click();
  };
  await submitTwoOfThree();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await submitTwoOfThree();
  await expect(page.getByText('Proxy votes have been cast successfully')).toBeVisible();
  expect(sandbox.traffic.requests('/submit-proxy/')[1]?.body).toEqual({ poll: 71, responses: [[710], [711], null] });
  await expect(button(page, 'Abstain')).toHaveAttribute('aria-pressed', 'true');
  await expect(button(page, 'Cast them now')).toBeHidden();
  await expect(page.getByRole('group', { name: 'Adopt the charter?' })).toBeFocused();
});

test('an attendee without a vote and a visitor who is not logged in cannot vote', async ({
  page,
  visit,
  visitInSecondBrowser,
  sandbox,
}) => {
  // A 403 response to the request for the earlier answer must not open the not-found page.
  sandbox.traffic.fail('/polls/71/response/', { status: 403 });
  const tom = await visitInSecondBrowser('/demo/live-polling/2', { as: CAST.tom });
  await expect(tom.getByText('You have not been selected to vote on this poll')).toBeVisible();

  await visit('/demo/live-polling/2');
  await button(page, 'For').click();
  await button(page, 'Submit').click();
  await expect(page.getByText('You need to be logged in to answer this poll')).toBeVisible();
  expect(sandbox.traffic.requests(SUBMIT)).toEqual([]);
});

test('an attendee who gets their votes while the poll is closed can vote once it opens', async ({
  page,
  visit,
  demo,
}) => {
  updateLivePollGroup(demo, 2, { can_answer: false });
  await visit('/demo/live-polling/2', { as: CAST.tom });
  await waitForSubscribers(demo);
  await expect(page.getByText('You have not been selected to vote on this poll')).toBeVisible();

  const allowance = valueOr404(
    voteAllowancesOf(demo).find(({ poll, person }) => poll === 71 && person === CAST.tom.id),
  );
  allowance.votes = 2;
  updateLivePollGroup(demo, 2, { can_answer: true });
  await fastForwardUntil(page, (expectNow) => expectNow(page.getByText('You have 1 proxy vote to cast')).toBeVisible());
  await expect(page.locator('.cdk-live-announcer-element')).toHaveText(/Clean Air Charter/);
  await button(page, 'For').click();
  await button(page, 'Submit').click();
  await expect(page.getByText('Response submitted!')).toBeVisible();
});

test("a live poll shows its next question immediately, and fetches only the user's own answer and votes", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await waitForSubscribers(demo);
  await expect(button(page, 'Free buses')).toBeVisible();
  const requestCount = () => sandbox.traffic.requests('/polls/54/').length;

  // The question appears while the requests for the user's stored answer and number of votes are still pending.
  const release = sandbox.traffic.hold('/polls/54/');
  for (let person = 1000; person < 1300; person++) demo.publish('pollresponse.create', { poll: 54, person });
  updateLivePollGroup(demo, 1, { object_id: 54 });
  await expect(button(page, '5 Stars')).toBeVisible();
  release();
  await fastForwardUntil(page, (expectNow) => expectNow.poll(requestCount).toBe(2));

  // The realtime message about the user's own answer causes no request.
  const stars = button(page, '5 Stars');
  await stars.click();
  await button(page, 'Submit').click();
  await expect(page.getByText('Response submitted!')).toBeVisible();
  await page.clock.fastForward(60_000);
  expect(sandbox.traffic.requests(/^GET .*\/polls\/54\//)).toHaveLength(2);
  await expect(stars).toHaveAttribute('aria-pressed', 'true');

  // The presenter shows the question again and then, after a debate, starts a second vote.
  const eyesUp = page.getByRole('heading', { name: 'Eyes on the stage' });
  updateLivePollGroup(demo, 1, { content_type: 'pollintermission', object_id: 52 });
  await expect(eyesUp).toBeVisible();
  updateLivePollGroup(demo, 1, { content_type: 'poll', object_id: 54 });
  await expect(stars).toHaveAttribute('aria-pressed', 'true');
  updateLivePollGroup(demo, 1, { content_type: 'pollintermission', object_id: 52 });
  await expect(eyesUp).toBeVisible();
  pollResponsesOf(demo).length = 0;
  updateLivePollGroup(demo, 1, { content_type: 'poll', object_id: 54 });
  await fastForwardUntil(page, (expectNow) => expectNow(stars).toHaveAttribute('aria-pressed', 'false'));
});

test("in a repeated vote, a new answer stays selected even if the user's stored answer loads late", async ({
  page,
  visit,
  demo,
  sandbox,
}) => {
  const answer = { poll: 54, person: CAST.maya.id, anonymous_id: null, object_id: null };
  pollResponsesOf(demo).push({ ...answer, response_obj: { response: 5 } });
  updateLivePollGroup(demo, 1, { object_id: 54 });
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await waitForSubscribers(demo);
  const stars = button(page, '5 Stars');
  await expect(stars).toHaveAttribute('aria-pressed', 'true');
  updateLivePollGroup(demo, 1, { object_id: 51 });
  await expect(button(page, 'Free buses')).toBeVisible();

  pollResponsesOf(demo).length = 0;
  voteAllowancesOf(demo).push({ poll: 54, person: CAST.maya.id, votes: 3 });
  const release = sandbox.traffic.hold('/polls/54/');
  updateLivePollGroup(demo, 1, { object_id: 54 });
  await stars.click();
  release();
  // Wait for the offer of proxy votes. It appears when the app knows that the user has three votes, and that the stored
  // answer was deleted.
  await fastForwardUntil(page, (expectNow) =>
    expectNow(page.getByText('You have 2 proxy votes to cast')).toBeVisible(),
  );
  await expect(stars).toHaveAttribute('aria-pressed', 'true');
});

test('a live poll shows a spinner until a new question has loaded, and a message if there is none', async ({
  page,
  visit,
  visitInSecondBrowser,
  demo,
  sandbox,
}) => {
  const { id } = valueOr404(sessionsOf(demo).find(({ livepoll }) => livepoll === 1));
  const session = await visitInSecondBrowser(`/demo/modules/2/agenda/session/${id}`, { as: CAST.priya });
  await openTab(session, 'Poll');
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await waitForSubscribers(demo, { browsers: 2 });
  const screens = [page, session];
  for (const screen of screens) await expect(button(screen, 'Free buses')).toBeVisible();

  const release = sandbox.traffic.hold('/pollgroups/7/');
  updateLivePollGroup(demo, 1, { pollgroups: [7], object_id: 71 });
  for (const screen of screens) {
    const livePoll = screen.locator('pv-live-poll');
    await expect(livePoll.getByRole('progressbar')).toBeVisible();
    await expect(livePoll).not.toContainText('No polls are currently active');
  }
  release();
  for (const screen of screens)
    await fastForwardUntil(screen, (expectNow) =>
      expectNow(screen.getByRole('group', { name: /Charter/ })).toBeVisible(),
    );

  updateLivePollGroup(demo, 1, { object_id: 99 });
  const emptyMessage = page.getByRole('main').getByText('No polls are currently active');
  await fastForwardUntil(page, (expectNow) => expectNow(emptyMessage).toBeVisible());
});

test('the menu entry opens its live poll without an extra history entry, or shows that there is none', async ({
  page,
  visit,
  demo,
}) => {
  await visit('/demo/modules/9/survey');
  // Opens the poll twice, because the module's settings are loaded the first time, and are already in the store the
  // second time.
  for (let round = 0; round < 2; round++) {
    await page.getByRole('link', { name: 'Live Polls' }).click();
    await expect(button(page, 'Free buses')).toBeVisible();
    await page.goBack();
    await expect(button(page, 'Closing dinner')).toBeVisible();
  }

  livePollingModuleOf(demo).livepollgroup = null;
  await visit('/demo/modules/8/livepolling');
  await expect(page.getByText('There are currently no linked polls')).toBeVisible();

  await visit('/demo/live-polling/99');
  await expect(page).toHaveURL('/demo/404');
});
