import { describe, expect, it } from 'vitest';
import { apiPath, parseId } from './api-path';
import { API_URLS, isApiUrl } from './api-urls';

describe('API addresses', () => {
  it('keeps every value inside its own segment', () => {
    expect(API_URLS.fullUrl('../x?y', apiPath`/notes/${'a/b#c'}/images/${4}/`)).toBe(
      'https://api.pelvaro.example/apps/..%2Fx%3Fy/notes/a%2Fb%23c/images/4/',
    );
  });

  it.each(['', '.', '..', NaN])('refuses the segment "%s"', (value) => {
    expect(() => API_URLS.fullUrl('demo', apiPath`/notes/${value}/`)).toThrow();
  });

  it.each([
    ['https://api.pelvaro.example/apps/demo/', true],
    ['HTTPS://API.pelvaro.example/users/', true],
    ['https://evil.example/?x=https://api.pelvaro.example/', false],
    ['https://api.pelvaro.example.evil.example/', false],
    ['https://api.pelvaro.example@evil.example/', false],
    ['http://api.pelvaro.example/', false],
    ['http://[', false],
  ])('%s is the API: %s', (url, expected) => {
    expect(isApiUrl(url)).toBe(expected);
  });

  it.each([
    ['12', 12],
    [12, 12],
    ['12login', undefined],
    ['-1', undefined],
    ['', undefined],
    [null, undefined],
  ])('reads the id %s as %s', (value, expected) => {
    expect(parseId(value)).toBe(expected);
  });
});
