import { expect, it } from 'vitest';
import { normaliseLists } from './normalise-lists';

it.each([
  [[null, { id: 1, speakers: [null, { id: 2 }] }, null], [{ id: 1, speakers: [{ id: 2 }] }]],
  [
    { results: null, next: null },
    { results: [], next: null },
  ],
  [
    { tracks: null, location: null, author: { likes: null } },
    { tracks: [], location: null, author: { likes: [] } },
  ],
  ['text', 'text'],
  [null, null],
])('%j becomes %j', (response, expected) => {
  normaliseLists(response);
  expect(response).toEqual(expected);
});
