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

// The next three values come from the source code and the types of Ably's client.

/** How long a token is valid. */
const TOKEN_LIFETIME_MS = 3_600_000;
/** The server asks a client to renew its token this long before the token expires. */
const RENEW_BEFORE_EXPIRY_MS = 30_000;
/** How long a disconnected client can resume its connection. */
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

/** A client's connection, which outlives its socket so that the client can resume it. */
interface Connection {
  id: string;
  /** Absent while the client is disconnected. */
  socket: Socket | undefined;
  leftAt: number;
  token: string;
  channels: Set<string>;
  /**
   * The number of the client's last message. A message with this number or a lower one is a duplicate, which the client
   * has resent because it got no acknowledgement.
   */
  lastSerial: number;
}

/** The part of Ably's wire protocol, in its JSON form, that the real client needs. */
export class RealtimeServer {
  /** Set to reject new connections. While this is set, clients stay disconnected after `dropConnections`. */
  isDown = false;
  /** Each token's expiry time, in milliseconds. */
  private readonly tokens = new Map<string, number>();
  /** The connections, by the key with which a client resumes its connection. */
  private readonly connectionsByKey = new Map<string, Connection>();
  /**
   * All published messages. A client that resumes its connection gets the messages after the last one that it received.
   */
  private readonly publishedFrames: Frame[] = [];

  constructor(private readonly now: () => number) {}

  issueToken(): string {
    const token = randomUUID();
    this.tokens.set(token, this.now() + TOKEN_LIFETIME_MS);
    return token;
  }

  /** Sends `data` unchanged, so that a test can also send a malformed message. */
  publish(channel: string, name: string, data: string): void {
    this.deliver(channel, { name, data });
  }

  /** How many clients are attached to a channel. */
  subscriberCount(channel: string): number {
    return this.activeConnections.filter(({ channels }) => channels.has(channel)).length;
  }

  get connectionCount(): number {
    return this.activeConnections.length;
  }

  /** Drops all connections. The clients reconnect immediately, and get the messages that they missed. */
  dropConnections(): void {
    for (const connection of this.activeConnections) {
      const { socket } = connection;
      this.markDisconnected(connection);
      socket?.terminate();
    }
  }

  /** Ends all connections with an error after which Ably's client doesn't reconnect automatically. */
  failConnections(): void {
    for (const connection of this.activeConnections) this.end(connection, ACTION.error, ERRORS.connectionFailed);
  }

  /**
   * Makes all issued tokens expire. By default, they expire immediately, which disconnects the clients. If `inSeconds`
   * is between 1 and 30, the server asks the clients to renew their tokens instead.
   */
  expireTokens({ inSeconds = 0 } = {}): void {
    for (const token of this.tokens.keys()) this.tokens.set(token, this.now() + inSeconds * 1000);
    this.checkTokens();
  }

  checkTokens(): void {
    for (const connection of this.activeConnections) this.checkToken(connection);
  }

  /** Connects a client by long polling, for networks that block WebSockets. */
  acceptPollingClient(query: URLSearchParams): PollingSocket {
    const socket = new PollingSocket();
    this.accept(socket, query);
    return socket;
  }

  findPollingSocket(connectionKey: string): PollingSocket | undefined {
    const socket = this.connectionsByKey.get(connectionKey)?.socket;
    return socket instanceof PollingSocket ? socket : undefined;
  }

  accept(socket: Socket, query: URLSearchParams): void {
    const token = query.get('access_token') ?? '';
    const tokenError = this.tokenErrorOf(token);
    if (this.isDown || tokenError) {
      const response = this.isDown
        ? { action: ACTION.disconnected, error: ERRORS.unavailable }
        : { action: ACTION.error, error: tokenError };
      sendFrame(socket, response);
      socket.close();
      return;
    }

    const lastKey = query.get('resume');
    const lastConnection = this.findResumableConnection(lastKey);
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

    const tokenWatch = setInterval(() => this.checkToken(connection), RENEW_BEFORE_EXPIRY_MS).unref();
    socket.on('close', () => {
      clearInterval(tokenWatch);
      if (connection.socket === socket) this.markDisconnected(connection);
    });

    onFrame(socket, ({ action, id, auth, channel = '', channelSerial, msgSerial = 0, messages = [] }: Frame) => {
      switch (action) {
        case ACTION.heartbeat:
          sendFrame(socket, { action, id });
          break;
        case ACTION.auth: {
          const newToken = auth?.accessToken ?? '';
          const error = this.tokenErrorOf(newToken);
          if (error) this.end(connection, ACTION.error, error);
          else sendFrame(socket, connected);
          connection.token = newToken;
          break;
        }
        case ACTION.attach: {
          connection.channels.add(channel);
          const isResumed = !!lastConnection && !!channelSerial;
          const lastReceived = isResumed ? Number(channelSerial) : this.publishedFrames.length;
          sendFrame(socket, {
            action: ACTION.attached,
            channel,
            channelSerial: String(lastReceived),
            flags: MAY_PUBLISH_AND_SUBSCRIBE | (isResumed ? RESUMED : 0),
          });
          for (const frame of this.publishedFrames.slice(lastReceived))
            if (frame.channel === channel) sendFrame(socket, frame);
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

  private get activeConnections(): Connection[] {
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

  private findResumableConnection(key: string | null): Connection | undefined {
    const connection = this.connectionsByKey.get(key ?? '');
    if (!connection) return undefined;
    const hasExpired = !connection.socket && this.now() - connection.leftAt > CONNECTION_STATE_TTL_MS;
    return hasExpired ? undefined : connection;
  }

  private tokenErrorOf(token: string) {
    const expires = this.tokens.get(token);
    if (expires === undefined) return ERRORS.unknownToken;
    return expires > this.now() ? undefined : ERRORS.tokenExpired;
  }

  private checkToken(connection: Connection): void {
    const remainingMs = (this.tokens.get(connection.token) ?? 0) - this.now();
    if (remainingMs <= 0) this.end(connection, ACTION.disconnected, ERRORS.tokenExpired);
    else if (remainingMs <= RENEW_BEFORE_EXPIRY_MS && connection.socket)
      sendFrame(connection.socket, { action: ACTION.auth });
  }

  private end(connection: Connection, action: number, error?: object): void {
    const { socket } = connection;
    if (!socket) return;
    sendFrame(socket, { action, error });
    this.markDisconnected(connection);
    socket.close();
  }

  private markDisconnected(connection: Connection): void {
    Object.assign(connection, { socket: undefined, leftAt: this.now() });
  }

  private deliver(channel: string, message: WireMessage): void {
    const messages = [{ id: randomUUID(), timestamp: this.now(), ...message }];
    const frame = { action: ACTION.message, channel, channelSerial: String(this.publishedFrames.length + 1), messages };
    this.publishedFrames.push(frame);
    for (const { socket, channels } of this.activeConnections)
      if (socket && channels.has(channel)) sendFrame(socket, frame);
  }
}
