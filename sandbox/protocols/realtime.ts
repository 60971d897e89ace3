import { randomUUID } from 'node:crypto';
import { onFrame, sendFrame, type Socket } from './frames';
import { PollingSocket } from './polling-socket';

const ACTION = {
  heartbeat: 0,
  ack: 1,
  connected: 4,
  close: 7,
  closed: 8,
  error: 9,
  attach: 10,
  attached: 11,
  detach: 12,
  detached: 13,
  message: 15,
  auth: 17,
} as const;

const MAY_PUBLISH_AND_SUBSCRIBE = (1 << 17) | (1 << 18);

export interface WireMessage {
  id?: string;
  name?: string;
  data?: unknown;
  encoding?: string;
  clientId?: string;
  timestamp?: number;
}

interface Frame {
  action?: number;
  id?: string;
  channel?: string;
  msgSerial?: number;
  messages?: WireMessage[];
}

/** As much of Ably's wire protocol, in its JSON form, as the real client needs. */
export class RealtimeServer {
  private readonly tokens = new Set<string>();
  private readonly pollingSockets = new Map<string, PollingSocket>();
  private readonly channelsBySocket = new Map<Socket, Set<string>>();

  issueToken(): string {
    const token = randomUUID();
    this.tokens.add(token);
    return token;
  }

  /** `data` goes out as it is, so a journey can send a malformed message too. */
  publish(channel: string, name: string, data: string): void {
    this.deliver(channel, { name, data });
  }

  /** How many clients are attached to a channel. */
  listeners(channel: string): number {
    return [...this.channelsBySocket.values()].filter((channels) => channels.has(channel)).length;
  }

  get connections(): number {
    return this.channelsBySocket.size;
  }

  dropConnections(): void {
    for (const socket of this.channelsBySocket.keys()) socket.terminate();
    this.channelsBySocket.clear();
  }

  /** For a client behind a network that lets no WebSocket through. */
  acceptPolling(query: URLSearchParams): PollingSocket {
    const key = randomUUID();
    const socket = new PollingSocket();
    this.pollingSockets.set(key, socket);
    socket.on('close', () => this.pollingSockets.delete(key));
    this.accept(socket, query, key);
    return socket;
  }

  findPolling(connectionKey: string): PollingSocket | undefined {
    return this.pollingSockets.get(connectionKey);
  }

  accept(socket: Socket, query: URLSearchParams, connectionKey: string = randomUUID()): void {
    if (!this.tokens.has(query.get('access_token') ?? '')) {
      sendFrame(socket, { action: ACTION.error, error: { code: 40101, statusCode: 401, message: 'Unknown token' } });
      socket.close();
      return;
    }
    const clientId = query.get('clientId') ?? undefined;
    const channels = new Set<string>();
    const connected = {
      action: ACTION.connected,
      connectionId: randomUUID(),
      connectionDetails: { clientId, connectionKey, connectionStateTtl: 120_000, maxMessageSize: 65_536 },
    };
    this.channelsBySocket.set(socket, channels);
    socket.on('close', () => this.channelsBySocket.delete(socket));
    sendFrame(socket, connected);

    onFrame(socket, ({ action, id, channel = '', msgSerial, messages = [] }: Frame) => {
      switch (action) {
        case ACTION.heartbeat:
          sendFrame(socket, { action, id });
          break;
        case ACTION.auth:
          sendFrame(socket, connected);
          break;
        case ACTION.attach:
          channels.add(channel);
          sendFrame(socket, { action: ACTION.attached, channel, flags: MAY_PUBLISH_AND_SUBSCRIBE });
          break;
        case ACTION.detach:
          channels.delete(channel);
          sendFrame(socket, { action: ACTION.detached, channel });
          break;
        case ACTION.message:
          sendFrame(socket, { action: ACTION.ack, msgSerial, count: 1 });
          messages.forEach((message) => this.deliver(channel, { ...message, clientId }));
          break;
        case ACTION.close:
          sendFrame(socket, { action: ACTION.closed });
          socket.close();
          break;
      }
    });
  }

  private deliver(channel: string, message: WireMessage): void {
    const messages = [{ id: randomUUID(), timestamp: Date.now(), ...message }];
    for (const [socket, channels] of this.channelsBySocket) {
      if (channels.has(channel)) sendFrame(socket, { action: ACTION.message, channel, messages });
    }
  }
}
