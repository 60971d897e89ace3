import { expect, it } from 'vitest';
import { isBlankMarkup } from './is-blank-markup';

it.each([
  [null, true],
  ['<p class="a"><br></p>\n<p>&nbsp;\u00a0</p>', true],
  ['<p>0</p>', false],
  ['<p><img src="/map.png"></p>', false],
])('%s is blank: %s', (markup, blank) => {
  expect(isBlankMarkup(markup)).toBe(blank);
});

it('checks a long text of unclosed tags in less than half a second', () => {
  const start = performance.now();
  expect(isBlankMarkup('<p '.repeat(50_000))).toBe(false);
  expect(performance.now() - start).toBeLessThan(500);
});
