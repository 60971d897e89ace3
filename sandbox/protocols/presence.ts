import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import { onFrame, sendFrame } from './frames';
import { unsignedToken } from './json-web-token';

/** Firebase's id tokens are valid for an hour. */
const ID_TOKEN_LIFETIME_SECONDS = 3600;

/**
 * The type `t` is "c" for a control frame, and "d" for a data frame. In a request, `r` is the number, `a` the action
 * and `b` the body.
 */
interface Frame {
  t?: string;
  d?: { r?: number; a?: string; b?: { p?: string; cred?: string } };
}

/**
 * Simulates the parts of Firebase that the app uses to show who is online: the sign-in, and a database with a timestamp
 * for each device.
 */
export class PresenceServer {
  /** Time at which each device last reported that it is online, by device id. */
  readonly lastSeenByDevice = new Map<string, number>();
  private readonly idTokens = new Map<string, { account: string; expires: number }>();
  /** Has no expiry times, because refresh tokens don't expire. */
  private readonly accountsByRefreshToken = new Map<string, string>();
  private readonly devicesBySocket = new Map<WebSocket, Set<string>>();

  constructor(
    private readonly now: () => number,
    private readonly accountOfCustomToken: (token: string) => number | undefined,
  ) {}

  /** The number of active subscriptions to devices' last-seen timestamps. */
  get subscriptionCount(): number {
    return [...this.devicesBySocket.values()].reduce((sum, devices) => sum + devices.size, 0);
  }

  signIn(customToken: string) {
    const account = this.accountOfCustomToken(customToken);
    if (account === undefined) return undefined;
    const refreshToken = randomUUID();
    this.accountsByRefreshToken.set(refreshToken, String(account));
    return this.renew(refreshToken);
  }

  renew(refreshToken: string) {
    const account = this.accountsByRefreshToken.get(refreshToken);
    if (account === undefined) return undefined;
    const iat = Math.floor(this.now() / 1000);
    const claims = { sub: account, iat, exp: iat + ID_TOKEN_LIFETIME_SECONDS };
    const idToken = unsignedToken({ ...claims, jti: randomUUID() });
    this.idTokens.set(idToken, { account, expires: claims.exp * 1000 });
    return { idToken, refreshToken, expiresIn: String(ID_TOKEN_LIFETIME_SECONDS) };
  }

  accountOf(idToken: string): string | undefined {
    const token = this.idTokens.get(idToken);
    return token && token.expires > this.now() ? token.account : undefined;
  }

  markOnline(deviceId: string): void {
    this.lastSeenByDevice.set(deviceId, this.now());
    for (const [socket, devices] of this.devicesBySocket)
      if (devices.has(deviceId)) this.sendLastSeen(socket, deviceId);
  }

  dropConnections(): void {
    for (const socket of this.devicesBySocket.keys()) socket.terminate();
    this.devicesBySocket.clear();
  }

  accept(socket: WebSocket, host: string): void {
    const devices = new Set<string>();
    let idToken = '';
    this.devicesBySocket.set(socket, devices);
    socket.on('close', () => this.devicesBySocket.delete(socket));
    sendFrame(socket, { t: 'c', d: { t: 'h', d: { ts: this.now(), v: '5', h: host, s: randomUUID() } } });

    onFrame(socket, ({ t, d: { r, a, b } = {} }: Frame) => {
      if (t === 'c') {
        sendFrame(socket, { t: 'c', d: { t: 'o', d: null } });
        return;
      }
      const deviceId = b?.p?.replace(/^\//, '') ?? '';
      const respond = (status: string) => sendFrame(socket, { t: 'd', d: { r, b: { s: status, d: {} } } });

      if (a === 'auth' || a === 'gauth') idToken = b?.cred ?? '';
      else if (a === 'unauth') idToken = '';
      else if (a === 'n') devices.delete(deviceId);

      if (idToken && !this.accountOf(idToken)) {
        // This message makes the client reconnect with a new token, and resend its requests.
        sendFrame(socket, { t: 'd', d: { a: 'ac', b: { s: 'expired_token', d: 'Auth token is expired.' } } });
        return;
      }
      if ((a === 'p' || a === 'q') && !idToken) {
        respond('permission_denied');
        return;
      }
      if (a === 'p') this.markOnline(deviceId);
      else if (a === 'q') {
        devices.add(deviceId);
        this.sendLastSeen(socket, deviceId);
      }
      respond('ok');
    });
  }

  private sendLastSeen(socket: WebSocket, deviceId: string): void {
    sendFrame(socket, { t: 'd', d: { a: 'd', b: { p: deviceId, d: this.lastSeenByDevice.get(deviceId) ?? null } } });
  }
}
