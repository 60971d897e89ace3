import { describe, expect, it } from 'vitest';
import { apiPath, parseId, parseWholeId } from './api-path';
import { API_URLS, isApiUrl } from './api-urls';

describe('API URLs', () => {
  it('keep every value within its own path segment', () => {
    expect(API_URLS.fullUrl('../x?y', apiPath`/notes/${'a/b#c'}/images/${4}/`)).toBe(
      'https://api.pelvaro.example/apps/..%2Fx%3Fy/notes/a%2Fb%23c/images/4/',
    );
  });

  it.each(['', '.', '..', NaN])('throw for the path segment "%s"', (value) => {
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
  ])('isApiUrl("%s") is %s', (url, expected) => {
    expect(isApiUrl(url)).toBe(expected);
  });

  it.each([
    ['12', 12, 12],
    [12, 12, 12],
    ['4-acme', 4, undefined],
    ['4.', 4, undefined],
    ['../4', undefined, undefined],
    ['-1', undefined, undefined],
    ['1234567890123456', undefined, undefined],
    ['', undefined, undefined],
    [null, undefined, undefined],
  ])('the id "%s" is %s in a page’s URL and %s in markup', (value, inUrl, inMarkup) => {
    expect([parseId(value), parseWholeId(value)]).toEqual([inUrl, inMarkup]);
  });
});
