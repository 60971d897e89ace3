import { randomUUID } from 'node:crypto';
import { onFrame, sendFrame, type Socket } from './frames';
import { PollingSocket } from './polling-socket';

const ACTION = {
  heartbeat: 0,
  ack: 1,
  connected: 4,
  disconnected: 6,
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

const RESUMED = 1 << 2;
const MAY_PUBLISH_AND_SUBSCRIBE = (1 << 17) | (1 << 18);

// Ably's rules, as its client's sources and types tell them.

/** For so long a token is good, unless whoever asks for it wants another time. */
const TOKEN_MS = 3_600_000;
/** So long before a token ends, its client is asked for a new one. */
const RENEWAL_MS = 30_000;
/** For so long a client that has gone can go on where it was. */
const CONNECTION_STATE_TTL_MS = 120_000;

const ERRORS = {
  unavailable: { code: 80003, statusCode: 400, message: 'Connection to server temporarily unavailable' },
  connectionFailed: { code: 80000, statusCode: 400, message: 'Connection failed or disconnected by server' },
  tokenExpired: { code: 40142, statusCode: 401, message: 'Token expired' },
  unableToResume: { code: 80008, statusCode: 400, message: 'Unable to recover connection' },
  unknownToken: { code: 40101, statusCode: 401, message: 'Unknown token' },
};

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
  auth?: { accessToken?: string };
  channel?: string;
  channelSerial?: string | null;
  msgSerial?: number;
  messages?: WireMessage[];
}

/** It outlives its socket, so that a client can come back to it. */
interface Connection {
  id: string;
  /** Absent while the client is away. */
  socket: Socket | undefined;
  leftAt: number;
  token: string;
  channels: Set<string>;
  /** The number of the last message from the client, which sends again what was not acknowledged. */
  lastSerial: number;
}

/** As much of Ably's wire protocol, in its JSON form, as the real client needs. */
export class RealtimeServer {
  /** Lets nobody connect, so that clients whose connections are dropped stay away until it is lifted. */
  isDown = false;
  /** When each token ends. */
  private readonly tokens = new Map<string, number>();
  /** By the key with which a client comes back. */
  private readonly connectionsByKey = new Map<string, Connection>();
  /** All that was published. A client says up to which of them it has heard a channel. */
  private readonly published: Frame[] = [];

  constructor(private readonly now: () => number) {}

  issueToken(): string {
    const token = randomUUID();
    this.tokens.set(token, this.now() + TOKEN_MS);
    return token;
  }

  /** `data` goes out as it is, so a journey can send a malformed message too. */
  publish(channel: string, name: string, data: string): void {
    this.deliver(channel, { name, data });
  }

  /** How many clients are attached to a channel. */
  subscriberCount(channel: string): number {
    return this.present.filter(({ channels }) => channels.has(channel)).length;
  }

  get connectionCount(): number {
    return this.present.length;
  }

  /** The clients come back at once, and get what they have missed. */
  dropConnections(): void {
    for (const connection of this.present) {
      const { socket } = connection;
      this.leave(connection);
      socket?.terminate();
    }
  }

  /** Ends every connection in a way after which a client does not come back by itself. */
  failConnections(): void {
    for (const connection of this.present) this.end(connection, ACTION.error, ERRORS.connectionFailed);
  }

  /**
   * Ends every token that has been issued. With half a minute or less to go, the clients are asked for new ones;
   * otherwise they are cut off, as after a sleep.
   */
  expireTokens({ inSeconds = 0 } = {}): void {
    for (const token of this.tokens.keys()) this.tokens.set(token, this.now() + inSeconds * 1000);
    this.checkTokens();
  }

  checkTokens(): void {
    for (const connection of this.present) this.checkToken(connection);
  }

  /** For a client behind a network that lets no WebSocket through. */
  acceptPolling(query: URLSearchParams): PollingSocket {
    const socket = new PollingSocket();
    this.accept(socket, query);
    return socket;
  }

  findPolling(connectionKey: string): PollingSocket | undefined {
    const socket = this.connectionsByKey.get(connectionKey)?.socket;
    return socket instanceof PollingSocket ? socket : undefined;
  }

  accept(socket: Socket, query: URLSearchParams): void {
    const token = query.get('access_token') ?? '';
    const refusal = this.refusalOf(token);
    if (this.isDown || refusal) {
      const answer = this.isDown
        ? { action: ACTION.disconnected, error: ERRORS.unavailable }
        : { action: ACTION.error, error: refusal };
      sendFrame(socket, answer);
      socket.close();
      return;
    }

    const lastKey = query.get('resume');
    const lastConnection = this.findResumable(lastKey);
    const connectionKey = lastConnection && lastKey ? lastKey : randomUUID();
    const connection = lastConnection ?? this.newConnection(connectionKey);
    connection.socket?.terminate();
    Object.assign(connection, { socket, token, channels: new Set() });

    const clientId = query.get('clientId') ?? undefined;
    const connected = {
      action: ACTION.connected,
      connectionId: connection.id,
      connectionDetails: {
        clientId,
        connectionKey,
        connectionStateTtl: CONNECTION_STATE_TTL_MS,
        maxMessageSize: 65_536,
      },
    };
    sendFrame(socket, lastKey && !lastConnection ? { ...connected, error: ERRORS.unableToResume } : connected);

    const tokenWatch = setInterval(() => this.checkToken(connection), RENEWAL_MS).unref();
    socket.on('close', () => {
      clearInterval(tokenWatch);
      if (connection.socket === socket) this.leave(connection);
    });

    onFrame(socket, ({ action, id, auth, channel = '', channelSerial, msgSerial = 0, messages = [] }: Frame) => {
      switch (action) {
        case ACTION.heartbeat:
          sendFrame(socket, { action, id });
          break;
        case ACTION.auth: {
          const newToken = auth?.accessToken ?? '';
          const error = this.refusalOf(newToken);
          if (error) this.end(connection, ACTION.error, error);
          else sendFrame(socket, connected);
          connection.token = newToken;
          break;
        }
        case ACTION.attach: {
          connection.channels.add(channel);
          const isResumed = !!lastConnection && !!channelSerial;
          const heard = isResumed ? Number(channelSerial) : this.published.length;
          sendFrame(socket, {
            action: ACTION.attached,
            channel,
            channelSerial: String(heard),
            flags: MAY_PUBLISH_AND_SUBSCRIBE | (isResumed ? RESUMED : 0),
          });
          for (const frame of this.published.slice(heard)) if (frame.channel === channel) sendFrame(socket, frame);
          break;
        }
        case ACTION.detach:
          connection.channels.delete(channel);
          sendFrame(socket, { action: ACTION.detached, channel });
          break;
        case ACTION.message:
          sendFrame(socket, { action: ACTION.ack, msgSerial, count: 1 });
          if (msgSerial <= connection.lastSerial) break;
          connection.lastSerial = msgSerial;
          messages.forEach((message) => this.deliver(channel, { ...message, clientId }));
          break;
        case ACTION.close:
          this.connectionsByKey.delete(connectionKey);
          this.end(connection, ACTION.closed);
          break;
      }
    });
  }

  private get present(): Connection[] {
    return [...this.connectionsByKey.values()].filter(({ socket }) => socket);
  }

  private newConnection(key: string): Connection {
    const connection = {
      id: randomUUID(),
      socket: undefined,
      leftAt: 0,
      token: '',
      channels: new Set<string>(),
      lastSerial: -1,
    };
    this.connectionsByKey.set(key, connection);
    return connection;
  }

  private findResumable(key: string | null): Connection | undefined {
    const connection = this.connectionsByKey.get(key ?? '');
    if (!connection) return undefined;
    const hasLapsed = !connection.socket && this.now() - connection.leftAt > CONNECTION_STATE_TTL_MS;
    return hasLapsed ? undefined : connection;
  }

  private refusalOf(token: string) {
    const ends = this.tokens.get(token);
    if (ends === undefined) return ERRORS.unknownToken;
    return ends > this.now() ? undefined : ERRORS.tokenExpired;
  }

  private checkToken(connection: Connection): void {
    const left = (this.tokens.get(connection.token) ?? 0) - this.now();
    if (left <= 0) this.end(connection, ACTION.disconnected, ERRORS.tokenExpired);
    else if (left <= RENEWAL_MS && connection.socket) sendFrame(connection.socket, { action: ACTION.auth });
  }

  private end(connection: Connection, action: number, error?: object): void {
    const { socket } = connection;
    if (!socket) return;
    sendFrame(socket, { action, error });
    this.leave(connection);
    socket.close();
  }

  private leave(connection: Connection): void {
    Object.assign(connection, { socket: undefined, leftAt: this.now() });
  }

  private deliver(channel: string, message: WireMessage): void {
    const messages = [{ id: randomUUID(), timestamp: this.now(), ...message }];
    const frame = { action: ACTION.message, channel, channelSerial: String(this.published.length + 1), messages };
    this.published.push(frame);
    for (const { socket, channels } of this.present) if (socket && channels.has(channel)) sendFrame(socket, frame);
  }
}
