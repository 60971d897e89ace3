import type { SessionRecord } from '@features/agenda/data/session.model';
import type { Action } from '@ngrx/store';
import { describe, expect, it } from 'vitest';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { escapeUnsupportedTags, isContiguous, isSubsequent } from './chat-rules';
import { containsOnlyEmojis } from './contains-only-emojis';
import { AgendaSessionChatTabActions as Chat, AgendaSessionChatTabApiActions as ChatApi } from './session-chat.actions';
import type { SessionChatMessage } from './session-chat.model';
import { sessionChatTabFeature } from './session-chat.reducer';

function at(second: number, id: string | number = second, authorId = 1) {
  const time = new Date(Date.UTC(2030, 4, 1, 9, 0, second)).toISOString();
  return { id, uuid: `u${second}`, time, author: { id: authorId } } as SessionChatMessage;
}

/** A message whose time is in the event's time zone, as some servers send it. */
const zoned = (second: number) => ({ ...at(second), time: `2030-05-01T11:00:0${second}+02:00` });
const live = (second: number) => Chat.newMessage({ message: at(second, `channel-${second}`) });
const LAST = { next: null, previous: null };
const page = (seconds: number[], previous: string | null = null) => ({
  paginatedResponse: { results: seconds.map((second) => at(second)), next: 'older', previous },
});
const { reducer } = sessionChatTabFeature;
const after = (actions: Action[]) => actions.reduce(reducer, reducer(undefined, { type: 'Start' }));

describe("the chat's messages", () => {
  it.each<[string, Action[], string[]]>([
    [
      'include those that arrived before the first page, without duplicates',
      [live(3), live(2), ChatApi.fetchInitialMessagesSuccess(page([2, 1]))],
      ['u1', 'u2', 'u3'],
    ],
    [
      'exclude newer ones if the first page shows older messages',
      [live(9), ChatApi.fetchInitialMessagesSuccess(page([2, 1], 'newer'))],
      ['u1', 'u2'],
    ],
    [
      'stay deleted if a later page still contains them',
      [live(3), Chat.newMessageDelete({ messageUuid: 'u2' }), ChatApi.fetchNextMessagesSuccess(page([2, 1]))],
      ['u1', 'u3'],
    ],
    [
      "are sorted by time, whatever the server's order and time zone",
      [ChatApi.fetchInitialMessagesSuccess({ paginatedResponse: { ...LAST, results: [zoned(1), zoned(2)] } }), live(3)],
      ['u1', 'u2', 'u3'],
    ],
  ])('%s', (_, actions, uuids) => {
    expect(after(actions).messages.map(({ uuid }) => uuid)).toEqual(uuids);
  });

  it('are followed by the ones that the user has sent, until the server publishes or rejects them', () => {
    const send = (second: number) => Chat.sendMessage({ session: { id: 7 } as SessionRecord, message: at(second) });
    const sent = [1, 2, 3, 4, 5].map(send);
    const responses = [
      ChatApi.archiveMessageSuccess({ uuid: 'u1' }),
      live(2),
      ChatApi.archiveMessageFailure({ error: 500, uuid: 'u3' }),
      Chat.newMessageDelete({ messageUuid: 'u4' }),
    ];
    const unannounced = (actions: Action[]) =>
      after(actions).unannounced.map(({ message, stored }) => [message.uuid, stored]);
    expect(unannounced([...sent, ...responses])).toEqual([
      ['u1', true],
      ['u5', false],
    ]);
    expect(unannounced([...sent, ...responses, AgendaSessionActions.leavePage()])).toEqual([['u5', false]]);
  });

  it('can be loaded again after a page has failed', () => {
    const failure = ChatApi.fetchNextMessagesFailure({ error: 500 });
    const state = after([ChatApi.fetchInitialMessagesSuccess(page([1])), Chat.loadNext(), failure]);
    expect(state).toMatchObject({ next: 'older', loadingNext: false });
  });
});

describe('the newest page', () => {
  const existing = [100, 101, 300, 301].map((second) => at(second, `channel-${second}`));
  it.each<[string, number[], string | null, boolean]>([
    ['continues the existing messages', [400, 301, 300], 'older', true],
    ['does not continue the existing messages if there is a gap', [500, 400], 'older', false],
    ['does not continue the existing messages if it lacks a deleted message', [400, 301, 100], 'older', false],
    [
      'does not continue the existing messages if it is the only page and lacks a message',
      [301, 300, 101],
      null,
      false,
    ],
    ['continues the existing messages if a missing message may be on the next page', [301, 300, 100], 'older', true],
  ])('%s', (_, seconds, next, isAdded) => {
    const results = seconds.map((second) => at(second));
    expect(isContiguous({ results, next, previous: null }, existing)).toBe(isAdded);
  });
});

describe('a message', () => {
  it('is grouped with the previous one if the same author sent both within 40 seconds', () => {
    const joins = [at(39), at(40), at(1, 1, 2)].map((message) => isSubsequent(message, at(0)));
    expect(joins).toEqual([true, false, false]);
  });

  it.each([
    ['use <div>, not <span>', 'use &lt;div>, not &lt;span>'],
    ['a<b and c>d, x<y', 'a&lt;b and c>d, x&lt;y'],
    ['<b>so</b> <a href="https://a.example">it</a> is', '<b>so</b> <a href="https://a.example">it</a> is'],
    ['<pv-tag data-tagged-id="1">@A B</pv-tag> <pv-other>', '<pv-tag data-tagged-id="1">@A B</pv-tag> &lt;pv-other>'],
  ])('keeps only supported tags: %s', (typed, sent) => expect(escapeUnsupportedTags(typed)).toBe(sent));

  it.each(['👍 👍', '\u2764', '❤️\n', '©', '1\u20E3', '#️⃣', '🇸🇪', '👩🏽‍🚀', '👨‍👩‍👧', '☝🏿', '\u2764\u200D🔥', '🫨'])(
    '%j contains only emojis',
    (text) => expect(containsOnlyEmojis(text)).toBe(true),
  );

  it.each(['👍a', '1', '👍\t', '<pv-tag>👍</pv-tag>', '🍋‍🟩', '🙂‍↔️', '\u{1FAE9}', '🐱\u200D🚀'])(
    '%j does not contain only emojis',
    (text) => expect(containsOnlyEmojis(text)).toBe(false),
  );
});
