import { describe, expect, it } from 'vitest';
import { transformDataToHtml, transformHtmlToData } from './mentions';

const person = (id: number, first_name: string, last_name: string) => ({ id, first_name, last_name });
const tag = (id: number, content: string) =>
  `<pv-tag data-tagged-ct="people" data-tagged-id="${id}">${content}</pv-tag>`;
const ann = person(1, 'Ann', 'Lee');

describe('mentions', () => {
  it.each([
    ['every occurrence', '@Ann Lee, @Ann Lee', [ann, ann], `${tag(1, '@Ann Lee')}, ${tag(1, '@Ann Lee')}`],
    ['the first of two namesakes', '@Ann Lee', [ann, person(2, 'Ann', 'Lee')], tag(1, '@Ann Lee')],
    [
      'the longer name first',
      '@Ann Leeds @Ann Lee',
      [ann, person(2, 'Ann', 'Leeds')],
      `${tag(2, '@Ann Leeds')} ${tag(1, '@Ann Lee')}`,
    ],
    [
      'nothing inside a mention or a tag',
      `${tag(9, '@Ann Lee')}<a href="/@Ann Lee">`,
      [ann],
      `${tag(9, '@Ann Lee')}<a href="/@Ann Lee">`,
    ],
    [
      'names that look like patterns',
      '@J. (R) $& @Jx R $&',
      [person(3, 'J. (R)', '$&')],
      `${tag(3, '@J.&nbsp;(R) $&amp;')} @Jx R $&`,
    ],
    [
      'names that look like markup, typed or escaped',
      '@<b> X @&lt;b&gt; X',
      [person(4, '<b>', 'X')],
      `${tag(4, '@&lt;b&gt; X')} ${tag(4, '@&lt;b&gt; X')}`,
    ],
    ['nobody without a name', 'ann@example.com', [person(7, '', '')], 'ann@example.com'],
    ['nobody without a list', '@Ann Lee', undefined, '@Ann Lee'],
  ])('are created for %s', (_, text, people, html) => {
    expect(transformDataToHtml(text, people)).toBe(html);
  });

  it('are the same after they are read from HTML and created again', () => {
    const html = `${tag(5, '@Mary&nbsp;Ann Lee')} and ${tag(6, '@Cher')}`;
    const people = transformHtmlToData(html);
    expect(people).toEqual([person(5, 'Mary&nbsp;Ann', 'Lee'), person(6, 'Cher', '')]);
    expect(transformDataToHtml('@Mary&nbsp;Ann Lee', people)).toBe(tag(5, '@Mary&nbsp;Ann Lee'));
  });
});
