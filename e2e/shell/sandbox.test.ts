import type { UserAuthInfo } from '@core/authentication/authentication.model';
import type { PlaybackTokens } from '@features/media/video/data/video.model';
import { liveStreamsOf } from '@sandbox/features/live-streams/records';
import { totp } from '@sandbox/features/mfa/totp';
import { findByIdOr404 } from '@sandbox/http/requests';
import { CAST, PASSWORD } from '@sandbox/platform/cast';
import { expect, test } from '../support/journey';

test('the sandbox rejects malformed requests, wrong passwords and missing or expired tokens', async ({
  request,
  sandbox,
}) => {
  const logIn = (data: unknown) => request.post(`${sandbox.apiOrigin}/api/v2/apps/private/auth/login/`, { data });
  for (const invalidLogin of ['{', [], { email: 4 }, { email: CAST.maya.email, password: 'wrong' }]) {
    const response = await logIn(invalidLogin);
    expect([response.status(), response.headers()['content-type']]).toEqual([400, expect.stringContaining('json')]);
  }

  const { auth } = (await (await logIn({ email: CAST.maya.email, password: PASSWORD })).json()) as UserAuthInfo;
  const status = async (path: string, token?: string) =>
    (
      await request.get(`${sandbox.apiOrigin}/api/apps/${path}`, {
        headers: token ? { Authorization: `Token ${token}` } : {},
      })
    ).status();
  expect(await status('private/')).toBe(200);
  expect(await status('nowhere/')).toBe(404);
  expect(await status('private/modules/')).toBe(401);
  expect(await status('private/modules/', auth.token)).toBe(200);
  expect(await status('private/modules/999/', auth.token)).toBe(404);
  expect(await status('sso/modules/', auth.token)).toBe(401);

  sandbox.traffic.fail('/modules/', { status: 503, times: 1 });
  expect([await status('demo/modules/'), await status('demo/modules/')]).toEqual([503, 200]);

  sandbox.logins.expireTokens();
  expect(await status('private/modules/', auth.token)).toBe(401);
});

test('a live stream opens only during a broadcast, and its playlist ends with the broadcast', async ({
  request,
  sandbox,
  demo,
}) => {
  const stream = findByIdOr404(liveStreamsOf(demo), 2);
  const tokens = await request.get(`${sandbox.apiOrigin}/api/apps/demo/live-streams/2/get-playback-tokens/`);
  const { playback_id, playback_token } = (await tokens.json()) as PlaybackTokens;
  const master = `${sandbox.config.videoStreamUrl}${playback_id}.m3u8?token=${playback_token}`;
  const open = async (url = master) => {
    const response = await request.get(url);
    return { status: response.status(), text: await response.text() };
  };
  const broadcastNow = async () => new URL((await open()).text.trim().split('\n').at(-1) ?? '', master).href;

  expect((await open()).status).toBe(412);
  stream.status = 'active';
  const first = await broadcastNow();
  expect((await open(first)).text).not.toContain('ENDLIST');

  stream.status = 'idle';
  expect((await open(first)).text).toContain('ENDLIST');
  expect((await open()).status).toBe(412);

  stream.status = 'active';
  expect((await open(await broadcastNow())).text).not.toContain('ENDLIST');
  expect((await open(first)).text).toContain('ENDLIST');
  sandbox.advanceClock({ days: 1 });
  expect((await open()).status).toBe(403);
});

test('the sandbox generates the same codes as authenticator apps', () => {
  // A test vector of RFC 6238.
  expect(totp('GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ', 1_111_111_109_000)).toBe('081804');
});
