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

/** Its id is also the minute at which it was sent. */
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

/** A chat with the person of the same id. */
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
    hear: (data: ChatMessage, action = 'create') => realtime.next({ action, data }),
    drafts,
    send: (chatId: number, text: string) => {
      drafts.setText(chatId, text);
      for (const message of drafts.startSending(chatId, detail().lines.at(-1)?.message.id))
        bed.dispatch(ChatDetailActions.sendMessage({ chatId, message }));
    },
    sending: (chatId: number) => drafts.inFlight(chatId).map(({ text }) => text),
    shown: (place?: ChatPlace) => detail(place).lines.map((line) => line.message.id),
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

test('a time break needs more than five minutes, in either direction', () => {
  const messages = [10, 15, 21, 14].map((minute) => message(minute, 2));
  expect(messages.map((each, index) => hasTimeBreak(each, messages[index - 1]))).toEqual([true, false, true, true]);
});

test('an echo that comes first is not listed twice, and its answer does not make the chat unread again', () => {
  const bed = setUp([chat(2)]);
  bed.enter(2);
  bed.load(2, [message(1, 2, { read_by: [1] })]);
  expect(bed.requests('mark-read')).toEqual([]);

  const own = message(2, 2, { sender: 1 });
  bed.send(2, 'Hello');
  bed.hear(own);
  bed.respond('mark-read');
  bed.respond('/messages/', own);

  expect([bed.shown(), bed.sending(2)]).toEqual([[1, 2], []]);
  bed.dispatch(ChatDetailActions.leave({ place: 'page' }));
  expect(bed.badge()).toBe(0);
});

test('what comes into an open chat is no news, unless nobody is looking', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get');
  onTestFinished(() => hidden.mockRestore());
  const bed = setUp([chat(2), chat(3)]);
  bed.enter(2);
  bed.load(2, [message(1, 2, { read_by: [1] })]);
  bed.hear(message(2, 2));
  expect(bed.badge()).toBe(0);
  bed.hear(message(3, 3));
  expect(bed.badge()).toBe(1);
  hidden.mockReturnValue(true);
  bed.hear(message(4, 2));
  expect(bed.badge()).toBe(2);
});

test('a chat of the list is asked for together with the other person, and nobody twice', () => {
  const bed = setUp([chat(2)]);
  bed.enter(2);
  bed.respond('/peoples/2/', { id: 2 });
  bed.respond('/chats/2/?', chat(2));
  bed.respond('/chats/2/messages/', []);
  expect([bed.detail().peer, bed.requests('/peoples/')]).toEqual([{ id: 2 }, []]);
});

test('what gets no answer is on its way until it is found with the server, or else comes back', () => {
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
  expect([bed.shown(), bed.sending(2)]).toEqual([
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

test('a message whose answer is lost has been sent if it has come live', () => {
  const bed = setUp([chat(2, message(1, 2, { read_by: [1] }))]);
  bed.enter(2);
  bed.load(2, [message(1, 2, { read_by: [1] })]);
  bed.send(2, 'Hello');
  bed.hear(message(2, 2, { sender: 1, text: 'Hello', read_by: [1] }));
  bed.respondWithError('/messages/', 504);
  expect([bed.shown(), bed.drafts.textOf(2), bed.toasts()]).toEqual([[1, 2], '', []]);
});

test('answers that are older than a live message lose nothing of it', () => {
  const bed = setUp();
  bed.enter(3);
  bed.load(3, [message(1, 3)]);
  bed.hear(message(5, 3));
  bed.respond('/chats/?', [chat(2, message(2, 2)), chat(3, message(1, 3))]);
  expect(bed.lastIds()).toEqual([5, 2]);

  bed.enter(2);
  bed.hear(message(7, 2));
  bed.load(2, [message(2, 2)]);
  expect([bed.shown(), bed.lastIds()]).toEqual([
    [2, 7],
    [7, 5],
  ]);
});

test('what was missed is merged into the list and the open chat, where a deleted message goes', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const bed = setUp([chat(2, message(3, 2)), chat(3, message(1, 3))]);
  bed.enter(2);
  bed.load(2, [message(1, 2), message(2, 2), message(3, 2)]);
  bed.respond('mark-read');

  TestBed.inject(MissedMessagesService).reportGap();
  vi.advanceTimersByTime(60_000);
  bed.hear(message(6, 2));
  bed.respond('/chats/?', [chat(2, message(4, 2)), chat(3, message(5, 3))]);
  bed.load(2, [message(1, 2), message(3, 2), message(4, 2)]);
  expect([bed.shown(), bed.lastIds()]).toEqual([
    [1, 3, 4, 6],
    [6, 5],
  ]);
});

test('an update of an older message, a delete and an inline message leave the last message alone', () => {
  const bed = setUp([chat(2, message(5, 2))]);
  bed.hear(message(6, 2), 'delete');
  bed.hear(message(7, 2, { inline_chat: true }));
  expect(bed.play).not.toHaveBeenCalled();
  bed.hear(message(1, 2), 'update');
  expect(bed.lastIds()).toEqual([5]);
});

test('messages of a new chat share one silent fetch, which a failure does not block for good', () => {
  const bed = setUp([]);
  bed.hear(message(1, 2));
  bed.respondWithError('/chats/2/?');
  bed.hear(message(2, 2));
  bed.hear(message(3, 2));
  bed.respond('/chats/2/?', chat(2, message(2, 2)));

  expect(bed.read(chatFeature.selectMessages)[2]?.map(({ id }) => id)).toEqual([1, 2, 3]);
  expect([bed.lastIds(), bed.badge(), bed.play.mock.calls]).toEqual([[3], 1, []]);
});

test('the page and the popup keep their own chats, and leaving one cancels only its own request', () => {
  const bed = setUp([chat(2), chat(3)]);
  bed.enter(2, 'page');
  bed.enter(3, 'popup');
  bed.load(2, [message(1, 2)]);
  bed.load(3, [message(2, 3)]);
  expect([bed.shown('page'), bed.shown('popup')]).toEqual([[1], [2]]);
  for (const request of bed.requests('mark-read')) request.flush({});
  expect(bed.badge()).toBe(0);

  bed.enter(4, 'popup');
  bed.dispatch(ChatDetailActions.leave({ place: 'popup' }));
  expect(bed.requests('/chats/4/')).toEqual([]);
  bed.hear(message(3, 2));
  bed.hear(message(4, 3));
  expect(bed.request('mark-read').request.url).toContain('/chats/2/');
});

test('a failed list is told, does not hold up a chat, and loads again when a list opens', () => {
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

test('the list is read once its messages are heard, and sooner for whoever needs it', () => {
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
  const wanted = setUp(undefined, { isListening: false });
  wanted.dispatch(openChat({ personId: 2 }));
  // The chat with this person exists, so none is created.
  expect(wanted.request('/chats/?').request.method).toBe('GET');
});

test('a chat is created once for a double tap, and not at all when it is held', () => {
  const bed = setUp([chat(2)]);
  for (const personId of [2, 3, 3]) bed.dispatch(openChat({ personId }));
  expect(bed.request('/chats/?').request.body).toEqual({ app: 'demo', peers: [3, 1] });
});

test('of two chats that are created late, only the one asked for last opens', () => {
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

test('when the login ends, waiting messages are not sent, and wait for their writer, unless the server has them', () => {
  const bed = setUp([chat(2, message(1, 2))]);
  bed.enter(2);
  bed.load(2, []);
  bed.send(2, 'One');
  bed.send(2, 'Two');
  bed.dispatch(AuthInterceptorActions.refreshTokenFailure({ error: null }));
  bed.dispatch(ChatDetailActions.leave({ place: 'page' }));
  bed.hear(message(2, 2));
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
