import { expect, it } from 'vitest';
import { getTwitterLink, socialProfileUrl } from './social-profile-url';

it.each([
  ['@maya', 'https://twitter.com/@maya'],
  ['', 'https://twitter.com/'],
  ['http://www.twitter.com/maya', 'http://www.twitter.com/maya'],
  ['twitter.com/maya', 'https://twitter.com/maya'],
  ['https://evil.test/twitter.com/', 'https://twitter.com/https%3A//evil.test/twitter.com/'],
  ['twitter.com@evil.test/', 'https://twitter.com/twitter.com%40evil.test/'],
  ['javascript:go()//twitter.com/', 'https://twitter.com/javascript%3Ago()//twitter.com/'],
])('the Twitter name or link %j leads to %s', (value, link) => expect(getTwitterLink(value)).toBe(link));

it.each([
  ['instagram', 'maya.lind', 'https://www.instagram.com/maya.lind'],
  ['linkedin', 'maya', 'https://www.linkedin.com/in/maya'],
  ['linkedin', 'linkedin.com/in/maya', 'https://linkedin.com/in/maya'],
  ['linkedin', 'www.maya.example', 'https://www.maya.example'],
  ['youtube', 'https://youtube.example/maya', 'https://youtube.example/maya'],
  ['linkedin', ' /maya', 'https://www.linkedin.com/in/maya'],
  ['linkedin', 'maya/', 'https://www.linkedin.com/in/maya'],
  ['linkedin', 'in/ren%C3%A9', 'https://www.linkedin.com/in/ren%C3%A9'],
  ['youtube', '/channel/UC7', 'https://www.youtube.com/channel/UC7'],
  ['twitter', '/maya', 'https://twitter.com/maya'],
  ['linkedin', 'javascript:go()', ''],
  ['linkedin', '/javascript:go()//a', ''],
  ['elsewhere', 'maya', ''],
  ['facebook', '', ''],
])("a person's %s link %j leads to %j", (site, info, link) =>
  expect(socialProfileUrl({ site, info }, 'person')).toBe(link),
);
