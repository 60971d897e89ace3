import { CAST, PASSWORD } from '@sandbox/platform/cast';
import type { UserAuthInfo } from '@core/authentication/authentication.model';
import { expect, test } from './support/journey';

test('the sandbox refuses as the platform would, and survives bad input', async ({ request, sandbox }) => {
  const logIn = (data: unknown) => request.post('/api/v2/apps/private/auth/login/', { data });
  for (const bad of ['{', [], { email: 4 }, { email: CAST.maya.email, password: 'wrong' }]) {
    const answer = await logIn(bad);
    expect([answer.status(), answer.headers()['content-type']]).toEqual([400, expect.stringContaining('json')]);
  }

  const { auth } = (await (await logIn({ email: CAST.maya.email, password: PASSWORD })).json()) as UserAuthInfo;
  const status = async (path: string, token?: string) =>
    (await request.get(`/api/apps/${path}`, { headers: token ? { Authorization: `Token ${token}` } : {} })).status();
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
