import { TestBed } from '@angular/core/testing';
import { setUpStore } from '@testing/store-test-bed';
import { afterEach, expect, test, vi } from 'vitest';
import { MissedMessagesService } from '../loading/missed-messages.service';
import { AblyMessagingService } from './ably-messaging.service';

/** Replaces the browser's `WebSocket`. The test acts as the server. */
class FakeSocket {
  static readonly all: FakeSocket[] = [];
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  readonly send = vi.fn();
  readonly close = vi.fn();

  constructor() {
    FakeSocket.all.push(this);
  }

  receive(frame: object): void {
    this.onmessage?.({ data: JSON.stringify(frame) });
  }
}

const ATTACHED = { action: 11, flags: 1 << 18 };

async function startConnecting() {
  FakeSocket.all.length = 0;
  vi.stubGlobal('WebSocket', FakeSocket);
  const { respond } = setUpStore();
  const ably = TestBed.inject(AblyMessagingService);
  const connecting = ably.initialise('demo', 'device').subscribe();
  await vi.waitFor(() => respond('/get-ably-token/', { token: 'token' }));
  const socket = await vi.waitUntil(() => FakeSocket.all[0], 10_000);
  socket.onopen?.();
  return { ably, connecting, socket };
}

async function connect() {
  const { ably, connecting, socket } = await startConnecting();
  socket.receive({ action: 4, connectionId: 'id', connectionDetails: { connectionKey: 'key' } });
  await vi.waitUntil(() => connecting.closed);
  return { ably, socket };
}

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('cancelling a pending connection closes its socket', async () => {
  const { connecting, socket } = await startConnecting();
  connecting.unsubscribe();
  await expect.poll(() => socket.close.mock.calls.length).toBeGreaterThan(0);
});

test('closing a connection removes the listeners of the client from the window', async () => {
  const listen = vi.spyOn(window, 'addEventListener');
  const { connecting } = await startConnecting();
  const signals = listen.mock.calls
    .filter(([type]) => ['online', 'offline'].includes(type))
    .map(([, , options]) => (options as AddEventListenerOptions | undefined)?.signal);
  expect(signals.map((signal) => signal?.aborted)).toEqual([false, false]);
  connecting.unsubscribe();
  await expect.poll(() => signals.map((signal) => signal?.aborted)).toEqual([true, true]);
});

test('a topic stream emits each well-formed message of its topic once', async () => {
  const { ably, socket } = await connect();
  const received: unknown[] = [];
  ably.getTopicStream('feedpost').subscribe(({ action, data }) => received.push([action, data]));
  ably.connectToPublicChannel('demo');
  ably.connectToPublicChannel('demo');

  socket.receive({ ...ATTACHED, channel: 'demo' });
  const messages = [
    { name: 'feedpost.update', data: '{"id":1}' },
    { name: 'feedpostcomment.update', data: '{"id":2}' },
    { name: 'feedpost.create', data: '{"id":' },
    { name: 'feedpost.sent', data: '{"id":3}' },
  ];
  socket.receive({ action: 15, channel: 'demo', messages });

  await expect
    .poll(() => received)
    .toEqual([
      ['update', { id: 1 }],
      ['sent', { id: 3 }],
    ]);
  ably.disconnect();
});

test('the user counts as listening only after both channels have been joined and have reported their gaps', async () => {
  const { ably, socket } = await connect();
  const missed = TestBed.inject(MissedMessagesService);
  const events: unknown[] = [];
  missed.isListening$.subscribe((isListening) => events.push(isListening));
  missed
    .whenReloadDue(
      () => 'page',
      (messageGap) => !!events.push(messageGap),
    )
    .subscribe();
  ably.connectToPublicChannel('demo');
  ably.connectToPrivateChannel('maya');
  for (const channel of ['maya', 'demo']) socket.receive({ ...ATTACHED, channel });
  await expect.poll(() => events).toEqual([false, { isFirstJoin: true }, { isFirstJoin: true }, true]);
  ably.disconnect();
});
