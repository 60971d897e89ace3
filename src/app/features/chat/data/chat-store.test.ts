import { TestBed } from '@angular/core/testing';
import { AppModel } from '@core/api/models/api-models';
import { AppCoreActions, AppCoreApiActions } from '@core/app/app-core.actions';
import type { AppSettings } from '@core/app/app-settings.model';
import { AuthInterceptorActions } from '@core/authentication/auth-interceptor.actions';
import { AuthenticationApiActions } from '@core/authentication/authentication.actions';
import type { AuthenticatedPerson } from '@core/authentication/authentication.model';
import { MissedMessagesService } from '@core/data/loading/missed-messages.service';
import { AblyMessagingService } from '@core/data/realtime/ably-messaging.service';
import { SoundService } from '@core/device/sound/sound.service';
import { openChat } from '@core/people/contact.actions';
import { Actions, ofType, provideEffects } from '@ngrx/effects';
import { setUpStore } from '@testing/store-test-bed';
import { Subject } from 'rxjs';
import { expect, onTestFinished, test, vi } from 'vitest';
import { provideChat } from '../chat.providers';
import { ChatDetailEffects } from './chat-detail.effects';
import { injectChatDrafts } from './chat-drafts';
import { ChatPopupEffects } from './chat-popup.effects';
import { hasTimeBreak, searchedChats } from './chat-rules';
import { ChatDetailActions, ChatListActions } from './chat.actions';
import { ChatEffects } from './chat.effects';
import type { ChatMessage, ChatPlace, ChatRecord } from './chat.model';
import { chatFeature } from './chat.reducer';
import { ChatSelectors } from './chat.selectors';

const me = { id: 1, first_name: 'Maya', last_name: 'Okafor' };

/** Creates a message. Its id is also the minute at which it was sent. */
function message(id: number, chat: number, fields: Partial<ChatMessage> = {}): ChatMessage {
  return {
    id,
    chat,
    sender: chat,
    text: `m${id}`,
    created: new Date(id * 60_000).toISOString(),
    read_by: [],
    ...fields,
  };
}

/** Creates a chat between `me` and a person who has the same id as the chat. */
function chat(id: number, last: ChatMessage | null = null, first_name = 'Tom', last_name = 'Lindqvist'): ChatRecord {
  return { id, peers: [{ id, first_name, last_name }, me], r_last_message: last };
}

function setUp(chats?: ChatRecord[], { isListening = true } = {}) {
  const realtime = new Subject<{ action: string; data: ChatMessage }>();
  const play = vi.fn();
  const bed = setUpStore(
    provideChat(),
    provideEffects(ChatEffects, ChatDetailEffects, ChatPopupEffects),
    { provide: AblyMessagingService, useValue: { getTopicStream: () => realtime } },
    { provide: SoundService, useValue: { play } },
  );
  TestBed.inject(MissedMessagesService).isListening$.next(isListening);
  const appSettings = { privacy: AppModel.PrivacyEnum.Public } as AppSettings;
  bed.dispatch(AppCoreApiActions.loadAppSettingsSuccess({ appSettings }));
  bed.dispatch(AppCoreActions.initialiseAppSuccess());
  const logIn = () =>
    bed.dispatch(
      AuthenticationApiActions.getAuthenticatedPersonSuccess({ authenticatedPerson: me as AuthenticatedPerson }),
    );
  logIn();
  if (chats) bed.respond('/chats/?', chats);

  const drafts = TestBed.runInInjectionContext(injectChatDrafts);
  const detail = (place: ChatPlace = 'page') => bed.read(ChatSelectors.selectDetailView(place));
  const enter = (chatId: number, place: ChatPlace = 'page') => bed.dispatch(ChatDetailActions.enter({ place, chatId }));
  const load = (chatId: number, messages: ChatMessage[]) => {
    bed.respond(`/chats/${chatId}/?`, chat(chatId, messages.at(-1)));
    bed.respond(`/chats/${chatId}/messages/`, messages);
    bed.respond(`/peoples/${chatId}/`, { id: chatId });
  };
  return {
    ...bed,
    play,
    logIn,
    detail,
    enter,
    load,
    receive: (data: ChatMessage, action = 'create') => realtime.next({ action, data }),
    drafts,
    send: (chatId: number, text: string) => {
      drafts.setText(chatId, text);
      for (const message of drafts.startSending(chatId, detail().lines.at(-1)?.message.id))
        bed.dispatch(ChatDetailActions.sendMessage({ chatId, message }));
    },
    sending: (chatId: number) => drafts.inFlight(chatId).map(({ text }) => text),
    shownIds: (place?: ChatPlace) => detail(place).lines.map((line) => line.message.id),
    lastIds: () => bed.read(ChatSelectors.selectListView('page')).rows.map(({ lastMessage }) => lastMessage.id),
    badge: () => bed.read(ChatSelectors.selectBadgeNumber),
  };
}

test.each([
  ['', [3, 2]],
  ['ANN', [3, 2]],
  ['weber', [2]],
  ['anna weber', [2]],
  ['maya', []],
])('searching for "%s" lists the chats %j', (term, ids) => {
  const chats = [chat(2, message(1, 2), 'Anna', 'Weber'), chat(3, message(2, 3), 'Jo', 'Hannah'), chat(4, null, 'Ann')];
  expect(searchedChats(chats, me.id, term).map(({ id }) => id)).toEqual(ids);
});

test('hasTimeBreak returns true for a gap of more than five minutes, in either direction', () => {
  const messages = [10, 15, 21, 14].map((minute) => message(minute, 2));
  expect(messages.map((each, index) => hasTimeBreak(each, messages[index - 1]))).toEqual([true, false, true, true]);
});

test('a sent message is shown once, and stays read, if its realtime copy arrives before the response', () => {
  const bed = setUp([chat(2)]);
  bed.enter(2);
  bed.load(2, [message(1, 2, { read_by: [1] })]);
  expect(bed.requests('mark-read')).toEqual([]);

  const own = message(2, 2, { sender: 1 });
  bed.send(2, 'Hello');
  bed.receive(own);
  bed.respond('mark-read');
  bed.respond('/messages/', own);

  expect([bed.shownIds(), bed.sending(2)]).toEqual([[1, 2], []]);
  bed.dispatch(ChatDetailActions.leave({ place: 'page' }));
  expect(bed.badge()).toBe(0);
});

test('messages in an open chat count as unread only while the app is hidden', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get');
  onTestFinished(() => hidden.mockRestore());
  const bed = setUp([chat(2), chat(3)]);
  bed.enter(2);
  bed.load(2, [message(1, 2, { read_by: [1] })]);
  bed.receive(message(2, 2));
  expect(bed.badge()).toBe(0);
  bed.receive(message(3, 3));
  expect(bed.badge()).toBe(1);
  hidden.mockReturnValue(true);
  bed.receive(message(4, 2));
  expect(bed.badge()).toBe(2);
});

test('a chat from the list loads in parallel with the other person, who is fetched only once', () => {
  const bed = setUp([chat(2)]);
  bed.enter(2);
  bed.respond('/peoples/2/', { id: 2 });
  bed.respond('/chats/2/?', chat(2));
  bed.respond('/chats/2/messages/', []);
  expect([bed.detail().peer, bed.requests('/peoples/')]).toEqual([{ id: 2 }, []]);
});

test('a message without a response stays pending until the server has it, or else returns to the field', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const bed = setUp([chat(2, message(1, 2))]);
  bed.enter(2);
  bed.load(2, [message(1, 2, { sender: 1, text: 'Hello', read_by: [1] })]);

  for (const text of ['Hello', 'Still there?', 'Bye']) bed.send(2, text);
  expect([bed.sending(2), bed.drafts.textOf(2)]).toEqual([['Hello', 'Still there?', 'Bye'], '']);

  bed.request('/messages/');
  vi.advanceTimersByTime(30_000);
  bed.respond('/messages/', [message(1, 2), message(2, 2, { sender: 1, text: 'Hello' })]);
  expect([bed.shownIds(), bed.sending(2)]).toEqual([
    [1, 2],
    ['Still there?', 'Bye'],
  ]);

  bed.request('/messages/');
  vi.advanceTimersByTime(60_000);
  bed.respondWithError('/messages/');
  bed.drafts.setText(2, `${bed.drafts.textOf(2)}\nHalf a`);
  bed.respondWithError('/messages/');
  expect([bed.drafts.textOf(2), bed.toasts()]).toEqual(['Still there?\nBye\nHalf a', ['TOAST_WARN_MESSAGE_DEFAULT']]);
});

test('a message whose response fails counts as sent if its realtime copy has arrived', () => {
  const bed = setUp([chat(2, message(1, 2, { read_by: [1] }))]);
  bed.enter(2);
  bed.load(2, [message(1, 2, { read_by: [1] })]);
  bed.send(2, 'Hello');
  bed.receive(message(2, 2, { sender: 1, text: 'Hello', read_by: [1] }));
  bed.respondWithError('/messages/', 504);
  expect([bed.shownIds(), bed.drafts.textOf(2), bed.toasts()]).toEqual([[1, 2], '', []]);
});

test('responses that are older than a realtime message don’t remove that message', () => {
  const bed = setUp();
  bed.enter(3);
  bed.load(3, [message(1, 3)]);
  bed.receive(message(5, 3));
  bed.respond('/chats/?', [chat(2, message(2, 2)), chat(3, message(1, 3))]);
  expect(bed.lastIds()).toEqual([5, 2]);

  bed.enter(2);
  bed.receive(message(7, 2));
  bed.load(2, [message(2, 2)]);
  expect([bed.shownIds(), bed.lastIds()]).toEqual([
    [2, 7],
    [7, 5],
  ]);
});

test('missed messages appear in the list and the open chat, where deleted messages disappear', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const bed = setUp([chat(2, message(3, 2)), chat(3, message(1, 3))]);
  bed.enter(2);
  bed.load(2, [message(1, 2), message(2, 2), message(3, 2)]);
  bed.respond('mark-read');

  TestBed.inject(MissedMessagesService).reportGap();
  vi.advanceTimersByTime(60_000);
  bed.receive(message(6, 2));
  bed.respond('/chats/?', [chat(2, message(4, 2)), chat(3, message(5, 3))]);
  bed.load(2, [message(1, 2), message(3, 2), message(4, 2)]);
  expect([bed.shownIds(), bed.lastIds()]).toEqual([
    [1, 3, 4, 6],
    [6, 5],
  ]);
});

test('updates of older messages, deletions and inline messages don’t change the last message', () => {
  const bed = setUp([chat(2, message(5, 2))]);
  bed.receive(message(6, 2), 'delete');
  bed.receive(message(7, 2, { inline_chat: true }));
  expect(bed.play).not.toHaveBeenCalled();
  bed.receive(message(1, 2), 'update');
  expect(bed.lastIds()).toEqual([5]);
});

test('messages in a new chat share one request, play no sound, and cause a new request after a failure', () => {
  const bed = setUp([]);
  bed.receive(message(1, 2));
  bed.respondWithError('/chats/2/?');
  bed.receive(message(2, 2));
  bed.receive(message(3, 2));
  bed.respond('/chats/2/?', chat(2, message(2, 2)));

  expect(bed.read(chatFeature.selectMessages)[2]?.map(({ id }) => id)).toEqual([1, 2, 3]);
  expect([bed.lastIds(), bed.badge(), bed.play.mock.calls]).toEqual([[3], 1, []]);
});

test('the page and the popup have separate chats, and closing one cancels only its own requests', () => {
  const bed = setUp([chat(2), chat(3)]);
  bed.enter(2, 'page');
  bed.enter(3, 'popup');
  bed.load(2, [message(1, 2)]);
  bed.load(3, [message(2, 3)]);
  expect([bed.shownIds('page'), bed.shownIds('popup')]).toEqual([[1], [2]]);
  for (const request of bed.requests('mark-read')) request.flush({});
  expect(bed.badge()).toBe(0);

  bed.enter(4, 'popup');
  bed.dispatch(ChatDetailActions.leave({ place: 'popup' }));
  expect(bed.requests('/chats/4/')).toEqual([]);
  bed.receive(message(3, 2));
  bed.receive(message(4, 3));
  expect(bed.request('mark-read').request.url).toContain('/chats/2/');
});

test('a failed list shows an error, doesn’t block an open chat, and reloads when a list opens', () => {
  const bed = setUp();
  bed.respondWithError('/chats/?');
  expect(bed.toasts()).toEqual(['TOAST_WARN_MESSAGE_DEFAULT']);
  bed.enter(2);
  bed.load(2, [message(1, 2)]);
  expect(bed.detail().peer?.id).toBe(2);

  bed.dispatch(ChatListActions.enterListPage());
  bed.respond('/chats/?', [chat(3, message(2, 3))]);
  expect(bed.lastIds()).toEqual([2, 1]);
});

test('the list loads once the app receives messages, or earlier if the user opens a chat', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const waiting = setUp(undefined, { isListening: false });
  vi.advanceTimersByTime(2000);
  expect(waiting.requests('/chats/?')).toEqual([]);
  TestBed.inject(MissedMessagesService).reportGap({ isFirstJoin: true });
  TestBed.inject(MissedMessagesService).isListening$.next(true);
  vi.advanceTimersByTime(3000);
  waiting.respond('/chats/?', []);
  vi.advanceTimersByTime(20_000);
  expect(waiting.requests('/chats/?')).toEqual([]);

  TestBed.resetTestingModule();
  const opening = setUp(undefined, { isListening: false });
  opening.dispatch(openChat({ personId: 2 }));
  // The app first loads the list of chats, because a chat with this person may already exist.
  expect(opening.request('/chats/?').request.method).toBe('GET');
});

test('a double tap creates only one chat, and none if the chat exists', () => {
  const bed = setUp([chat(2)]);
  for (const personId of [2, 3, 3]) bed.dispatch(openChat({ personId }));
  expect(bed.request('/chats/?').request.body).toEqual({ app: 'demo', peers: [3, 1] });
});

test('if two chats are being created, only the one requested last opens', () => {
  const bed = setUp([]);
  const opened: number[] = [];
  TestBed.inject(Actions)
    .pipe(ofType(ChatListActions.goToChat))
    .subscribe(({ chatId }) => opened.push(chatId));
  for (const personId of [2, 3]) bed.dispatch(openChat({ personId }));
  for (const person of [2, 3]) bed.respond(`/peoples/${person}/`, { id: person });
  bed.requests('/chats/?').forEach((creation, index) => creation.flush({ id: 20 + index, r_last_message: null }));
  expect(opened).toEqual([21]);
});

test('when the login ends, queued messages aren’t sent, and stay in the draft unless the server has them', () => {
  const bed = setUp([chat(2, message(1, 2))]);
  bed.enter(2);
  bed.load(2, []);
  bed.send(2, 'One');
  bed.send(2, 'Two');
  bed.dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
  bed.dispatch(ChatDetailActions.leave({ place: 'page' }));
  bed.receive(message(2, 2));
  bed.respond('mark-read');
  bed.respond('/messages/', message(3, 2, { sender: 1, text: 'One' }));

  expect(bed.requests('/chats/')).toEqual([]);
  expect(bed.read(chatFeature.selectChatState)).toEqual(chatFeature.reducer(undefined, { type: '' }));
  expect(bed.drafts.textOf(2)).toBe('One\nTwo');

  bed.logIn();
  expect(bed.drafts.textOf(2)).toBe('One\nTwo');
  bed.enter(2);
  bed.load(2, [message(3, 2, { sender: 1, text: 'One' })]);
  expect(bed.drafts.textOf(2)).toBe('Two');
});
