import { expect, it } from 'vitest';
import { urlInsideEvent } from './url-inside-event';

it.each(['/demo', '/demo?a=1', '/demo/modules/2/agenda?filters=1&filters=2#now'])('returns %s unchanged', (target) => {
  expect(urlInsideEvent(target, 'demo')).toBe(target);
});

it.each(['demo/user/notes', '/DEMO/user/notes'])('corrects %s', (target) => {
  expect(urlInsideEvent(target, 'demo')).toBe('/demo/user/notes');
});

it.each([
  undefined,
  'other/demo',
  '/demo2/user/profile',
  '/other/demo',
  '/demo/../other',
  '/demo/%2e%2e/other',
  '//evil.example/demo',
  '/\\evil.example/demo',
  '/\t/evil.example/demo',
  'https://evil.example/demo',
  'javascript:demo',
])('returns undefined for %j', (target) => {
  expect(urlInsideEvent(target, 'demo')).toBeUndefined();
});
