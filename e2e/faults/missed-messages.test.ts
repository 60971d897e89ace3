import { feedPostsOf, newPostOrComment, newPost } from '@sandbox/features/activity-feed/records';
import { sessionsOf } from '@sandbox/features/agenda/records';
import { sendNotification } from '@sandbox/features/alerts/records';
import { CHAT_IDS, chatsOf } from '@sandbox/features/chat/records';
import { challengeAttemptsOf } from '@sandbox/features/gamification/records';
import { updateLivePollGroup, livePollGroupsOf } from '@sandbox/features/polls/records';
import { newQuestion, questionsOf } from '@sandbox/features/qanda/records';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST } from '@sandbox/platform/cast';
import type { SandboxEvent } from '@sandbox/platform/event';
import { MODULE_IDS } from '@sandbox/platform/module-ids';
import { modulesOf } from '@sandbox/platform/modules';
import { personById } from '@sandbox/platform/people';
import { expect, test, waitForSubscribers } from '../support/journey';

interface MissedChange {
  page: string;
  path: string;
  /** Text that the page shows before the change. */
  textBefore: string;
  /** Changes the event while the connection is lost. */
  makeChange: (event: SandboxEvent) => void;
  /** Text that the page shows after the change. If omitted, the test expects `textBefore` to disappear. */
  textAfter?: RegExp;
}

const MISSED_CHANGES: MissedChange[] = [
  {
    page: 'a live poll',
    path: 'live-polling/1',
    textBefore: 'What would change your high street the most?',
    makeChange: (event) => (findByIdOr404(livePollGroupsOf(event), 1).object_id = 52),
    textAfter: /Describe your ideal street/,
  },
  {
    page: 'a Q&A',
    path: 'qanda/1',
    textBefore: 'Streets for people',
    makeChange: (event) =>
      questionsOf(event).push(newQuestion(event, { qanda: 1, text: 'Who sweeps the snow?', num_votes: 99 })),
    textAfter: /Who sweeps the snow/,
  },
  {
    page: 'the feed',
    path: 'modules/6/feed',
    textBefore: 'Standing room only',
    makeChange: (event) => feedPostsOf(event).unshift(newPost(event, CAST.tom.id, '<p>Doors are open</p>')),
    textAfter: /new posts/i,
  },
  {
    page: 'the feed, from which a post was deleted',
    path: 'modules/6/feed',
    textBefore: 'Standing room only',
    makeChange(event) {
      const posts = feedPostsOf(event);
      posts.splice(
        posts.findIndex(({ text }) => text?.includes('Standing room only')),
        1,
      );
    },
  },
  {
    page: 'a post',
    path: 'modules/6/feed/2',
    textBefore: 'Pilot in paint',
    makeChange: (event) =>
      findByIdOr404(feedPostsOf(event), 2).comments.unshift({
        ...newPostOrComment(event, CAST.tom.id, 'Paint is dry'),
        parent_comment: null,
      }),
    textAfter: /Paint is dry/,
  },
  {
    page: 'the leaderboard',
    path: 'modules/10/gamification/leaderboard',
    textBefore: 'Noor Rahman',
    makeChange: (event) => {
      const date_created = event.inMinutes(-1);
      for (const challenge of [1, 2, 3, 4, 5, 6, 7, 8])
        challengeAttemptsOf(event).push({ person: CAST.tom.id, challenge, correct: true, date_created });
    },
    textAfter: /Tom Lindqvist/,
  },
  {
    page: 'a chat',
    path: `chat/${CHAT_IDS.mayaAndPriya}`,
    textBefore: 'Priya Raman',
    makeChange(event) {
      const { messages } = findByIdOr404(chatsOf(event), CHAT_IDS.mayaAndPriya);
      const lastMessage = messages.at(-1);
      if (lastMessage)
        messages.push({
          ...lastMessage,
          id: event.nextId(),
          sender: CAST.priya.id,
          created: event.now(),
          text: 'Are you there?',
        });
    },
    textAfter: /Are you there/,
  },
  {
    page: "the agenda's tab for the user's own schedule",
    path: 'modules/2/agenda/list?activeTab=2',
    textBefore: 'Streets for people',
    makeChange: (event) => personById(event, CAST.maya.id).personal_agenda.push(204),
    textAfter: /fifteen-minute/,
  },
  {
    page: 'My Event Schedule',
    path: 'user/personal-agenda',
    textBefore: 'Streets for people',
    makeChange: (event) => personById(event, CAST.maya.id).personal_agenda.push(204),
    textAfter: /fifteen-minute/,
  },
  {
    page: 'the agenda',
    path: 'modules/2/agenda/list',
    textBefore: 'Streets for people',
    makeChange: (event) => (findByIdOr404(sessionsOf(event), 203).title = 'Streets for all'),
    textAfter: /Streets for all/,
  },
  {
    page: 'a session',
    path: 'modules/2/agenda/session/203',
    textBefore: 'Streets for people',
    makeChange: (event) => (findByIdOr404(sessionsOf(event), 203).title = 'Streets for all'),
    textAfter: /Streets for all/,
  },
  {
    page: 'the menu',
    path: 'modules/13/document',
    textBefore: 'Delegate guide',
    makeChange: (event) => (findByIdOr404(modulesOf(event), MODULE_IDS.agenda).name = 'Programme'),
    textAfter: /Programme/,
  },
];

for (const { page: name, path, textBefore, makeChange, textAfter } of MISSED_CHANGES) {
  test(`after a lost connection, the app updates ${name}`, async ({ page, visit, sandbox, demo }) => {
    await visit(`/demo/${path}`, { as: CAST.maya });
    await expect(page.getByText(textBefore).first()).toBeVisible();
    await waitForSubscribers(demo, { person: CAST.maya });
    // Wait until the app has refetched its data, as it does after its first realtime connection.
    await page.clock.fastForward(3000);
    await page.waitForLoadState('networkidle');
    // Let this data get older, because data that was loaded only seconds ago isn't always refetched.
    await page.clock.fastForward(12_000);

    sandbox.realtime.dropConnections();
    sandbox.advanceClock({ minutes: 3 });
    makeChange(demo);
    // Keep moving the clock on: the layout's data, such as a badge in the toolbar, is refetched later than the page's.
    await expect(async () => {
      await page.clock.fastForward(5000);
      if (textAfter) await expect(page.getByText(textAfter).first()).toBeVisible({ timeout: 300 });
      else await expect(page.getByText(textBefore)).toHaveCount(0, { timeout: 300 });
    }).toPass();
  });
}

test('the app shows changes that happened between the page’s first load and the first realtime connection', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const releaseToken = sandbox.traffic.hold('/get-ably-token/');
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await expect(page.getByText('What would change your high street the most?')).toBeVisible();

  updateLivePollGroup(demo, 1, { object_id: 52 });
  sendNotification(demo, CAST.maya, { title: 'Welcome', text: 'Doors are open', deeplink: '/demo' });
  releaseToken();
  await expect(page.getByRole('heading', { name: 'Describe your ideal street' })).toBeVisible();
  await expect(page).toHaveTitle(/^\(1\)/);
});
