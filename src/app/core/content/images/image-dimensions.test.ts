import { expect, test } from 'vitest';
import { appendDimensions } from './image-dimensions';

test.each([
  ['https://cdn.example/a.png', 'https://cdn.example/a.png?d=160x64'],
  ['https://cdn.example/a.png?sig=1#top', 'https://cdn.example/a.png?sig=1&d=160x64#top'],
])('the image %s is requested as %s', (url, sized) => {
  expect(appendDimensions(url, 160, 64)).toBe(sized);
});
