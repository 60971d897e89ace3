import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import { onFrame, sendFrame } from './frames';

const ID_TOKEN_SECONDS = 86_400;

/** `t` is "c" for control frames and "d" for data; `r` numbers a request, `a` names it and `b` is its body. */
interface Frame {
  t?: string;
  d?: { r?: number; a?: string; b?: { p?: string; cred?: string } };
}

const base64Url = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');

/** As much of the Firebase realtime database and its sign-in as presence needs: one timestamp a device. */
export class PresenceServer {
  /** When each device last reported. */
  readonly entries = new Map<string, number>();
  private readonly accountsByIdToken = new Map<string, string>();
  private readonly devicesBySocket = new Map<WebSocket, Set<string>>();

  constructor(private readonly accountOfCustomToken: (token: string) => number | undefined) {}

  /** How many entries are being followed, over all clients. */
  get listeners(): number {
    return [...this.devicesBySocket.values()].reduce((sum, devices) => sum + devices.size, 0);
  }

  signIn(customToken: string) {
    const account = this.accountOfCustomToken(customToken);
    if (account === undefined) return undefined;
    const iat = Math.floor(Date.now() / 1000);
    const claims = { sub: String(account), iat, exp: iat + ID_TOKEN_SECONDS };
    const idToken = `${base64Url({ alg: 'none' })}.${base64Url(claims)}.${randomUUID()}`;
    this.accountsByIdToken.set(idToken, claims.sub);
    return { idToken, refreshToken: customToken, expiresIn: String(ID_TOKEN_SECONDS) };
  }

  accountOf(idToken: string): string | undefined {
    return this.accountsByIdToken.get(idToken);
  }

  report(deviceId: string): void {
    this.entries.set(deviceId, Date.now());
    for (const [socket, devices] of this.devicesBySocket) if (devices.has(deviceId)) this.sendEntry(socket, deviceId);
  }

  dropConnections(): void {
    for (const socket of this.devicesBySocket.keys()) socket.terminate();
    this.devicesBySocket.clear();
  }

  accept(socket: WebSocket, host: string): void {
    const devices = new Set<string>();
    let signedIn = false;
    this.devicesBySocket.set(socket, devices);
    socket.on('close', () => this.devicesBySocket.delete(socket));
    sendFrame(socket, { t: 'c', d: { t: 'h', d: { ts: Date.now(), v: '5', h: host, s: randomUUID() } } });

    onFrame(socket, ({ t, d: { r, a, b } = {} }: Frame) => {
      if (t === 'c') {
        sendFrame(socket, { t: 'c', d: { t: 'o', d: null } });
        return;
      }
      const deviceId = b?.p?.replace(/^\//, '') ?? '';
      const answer = (status: string) => sendFrame(socket, { t: 'd', d: { r, b: { s: status, d: {} } } });

      if (a === 'auth' || a === 'gauth') signedIn = this.accountsByIdToken.has(b?.cred ?? '');
      else if (a === 'unauth') signedIn = false;
      else if (a === 'n') devices.delete(deviceId);
      else if (a !== 's' && !signedIn) {
        answer('permission_denied');
        return;
      } else if (a === 'p') this.report(deviceId);
      else if (a === 'q') {
        devices.add(deviceId);
        this.sendEntry(socket, deviceId);
      }
      answer('ok');
    });
  }

  private sendEntry(socket: WebSocket, deviceId: string): void {
    sendFrame(socket, { t: 'd', d: { a: 'd', b: { p: deviceId, d: this.entries.get(deviceId) ?? null } } });
  }
}
