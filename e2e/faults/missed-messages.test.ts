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
  /** A text that the page shows before the change. */
  drawn: string;
  /** Changes the event while the connection is lost. */
  happens: (event: SandboxEvent) => void;
  /** A text that the page shows after the change. By default, the first text must disappear. */
  shows?: RegExp;
}

const MISSED_CHANGES: MissedChange[] = [
  {
    page: 'a live poll',
    path: 'live-polling/1',
    drawn: 'What would change your high street the most?',
    happens: (event) => (findByIdOr404(livePollGroupsOf(event), 1).object_id = 52),
    shows: /Describe your ideal street/,
  },
  {
    page: 'a Q&A',
    path: 'qanda/1',
    drawn: 'Streets for people',
    happens: (event) =>
      questionsOf(event).push(newQuestion(event, { qanda: 1, text: 'Who sweeps the snow?', num_votes: 99 })),
    shows: /Who sweeps the snow/,
  },
  {
    page: 'the feed',
    path: 'modules/6/feed',
    drawn: 'Standing room only',
    happens: (event) => feedPostsOf(event).unshift(newPost(event, CAST.tom.id, '<p>Doors are open</p>')),
    shows: /new posts/i,
  },
  {
    page: 'the feed with a deleted post',
    path: 'modules/6/feed',
    drawn: 'Standing room only',
    happens(event) {
      const posts = feedPostsOf(event);
      posts.splice(
        posts.findIndex(({ text }) => text.includes('Standing room only')),
        1,
      );
    },
  },
  {
    page: 'a post',
    path: 'modules/6/feed/2',
    drawn: 'Pilot in paint',
    happens: (event) =>
      findByIdOr404(feedPostsOf(event), 2).comments.unshift({
        ...newPostOrComment(event, CAST.tom.id, 'Paint is dry'),
        parent_comment: null,
      }),
    shows: /Paint is dry/,
  },
  {
    page: 'the leaderboard',
    path: 'modules/10/gamification/leaderboard',
    drawn: 'Noor Rahman',
    happens: (event) => {
      const date_created = event.inMinutes(-1);
      for (const challenge of [1, 2, 3, 4, 5, 6, 7, 8])
        challengeAttemptsOf(event).push({ person: CAST.tom.id, challenge, correct: true, date_created });
    },
    shows: /Tom Lindqvist/,
  },
  {
    page: 'a chat',
    path: `chat/${CHAT_IDS.mayaAndPriya}`,
    drawn: 'Priya Raman',
    happens(event) {
      const { messages } = findByIdOr404(chatsOf(event), CHAT_IDS.mayaAndPriya);
      const last = messages.at(-1);
      if (last)
        messages.push({
          ...last,
          id: event.nextId(),
          sender: CAST.priya.id,
          created: event.now(),
          text: 'Are you there?',
        });
    },
    shows: /Are you there/,
  },
  {
    page: "the agenda's own schedule",
    path: 'modules/2/agenda/list?activeTab=2',
    drawn: 'Streets for people',
    happens: (event) => personById(event, CAST.maya.id).personal_agenda.push(204),
    shows: /fifteen-minute/,
  },
  {
    page: 'My Event Schedule',
    path: 'user/personal-agenda',
    drawn: 'Streets for people',
    happens: (event) => personById(event, CAST.maya.id).personal_agenda.push(204),
    shows: /fifteen-minute/,
  },
  {
    page: 'the agenda',
    path: 'modules/2/agenda/list',
    drawn: 'Streets for people',
    happens: (event) => (findByIdOr404(sessionsOf(event), 203).title = 'Streets for all'),
    shows: /Streets for all/,
  },
  {
    page: 'a session',
    path: 'modules/2/agenda/session/203',
    drawn: 'Streets for people',
    happens: (event) => (findByIdOr404(sessionsOf(event), 203).title = 'Streets for all'),
    shows: /Streets for all/,
  },
  {
    page: 'the menu',
    path: 'modules/13/document',
    drawn: 'Delegate guide',
    happens: (event) => (findByIdOr404(modulesOf(event), MODULE_IDS.agenda).name = 'Programme'),
    shows: /Programme/,
  },
];

for (const { page: name, path, drawn, happens, shows } of MISSED_CHANGES) {
  test(`after a lost connection, the app updates ${name}`, async ({ page, visit, sandbox, demo }) => {
    await visit(`/demo/${path}`, { as: CAST.maya });
    await expect(page.getByText(drawn).first()).toBeVisible();
    await waitForSubscribers(demo, { person: CAST.maya });
    // Wait for the reload that follows the first connection.
    await page.clock.fastForward(3000);
    await page.waitForLoadState('networkidle');
    // Data that was loaded only seconds ago isn't always refetched.
    await page.clock.fastForward(12_000);

    sandbox.realtime.dropConnections();
    sandbox.advanceClock({ minutes: 3 });
    happens(demo);
    // The layout's data, such as a badge in the toolbar, is refetched later than the page's.
    await expect(async () => {
      await page.clock.fastForward(5000);
      if (shows) await expect(page.getByText(shows).first()).toBeVisible({ timeout: 300 });
      else await expect(page.getByText(drawn)).toHaveCount(0, { timeout: 300 });
    }).toPass();
  });
}

test('changes between a page’s first load and the first realtime connection are shown', async ({
  page,
  visit,
  sandbox,
  demo,
}) => {
  const connect = sandbox.traffic.hold('/get-ably-token/');
  await visit('/demo/live-polling/1', { as: CAST.maya });
  await expect(page.getByText('What would change your high street the most?')).toBeVisible();

  updateLivePollGroup(demo, 1, { object_id: 52 });
  sendNotification(demo, CAST.maya, { title: 'Welcome', text: 'Doors are open', deeplink: '/demo' });
  connect();
  await expect(page.getByRole('heading', { name: 'Describe your ideal street' })).toBeVisible();
  await expect(page).toHaveTitle(/^\(1\)/);
});
