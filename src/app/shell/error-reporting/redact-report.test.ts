import { expect, test } from 'vitest';
import { redactReport } from './redact-report';

test('no part of a report keeps a token or a search', () => {
  const report = redactReport({
    type: undefined,
    transaction: '/demo/verify/secret',
    request: {
      url: 'https://app.test/demo?sso_token=secret&day=2',
      headers: { Referer: '/reset?uid=secret&token=secret' },
    },
    breadcrumbs: [
      { data: { url: '/api/users/verify-email/secret/' } },
      { data: { url: '/slides.pdf?token=secret' } },
      { data: { url: '/people/table/?search=secret/secret&limit=20' } },
    ],
    exception: { values: [{ value: 'Failure for "/api/users/verify-email/secret": 500' }] },
  });
  expect(JSON.stringify(report)).not.toContain('secret');
  expect(report.request?.url).toBe('https://app.test/demo?sso_token=[removed]&day=2');
});
