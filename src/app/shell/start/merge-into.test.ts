import { expect, it } from 'vitest';
import { mergeInto } from './merge-into';

it.each([
  ['records key by key', { a: { b: 1, c: 2 }, d: 3 }, { a: { b: 9 } }, { a: { b: 9, c: 2 }, d: 3 }],
  ['lists by position', { a: [1, 2], b: [1] }, { a: [9], b: [8, 9] }, { a: [9, 2], b: [8, 9] }],
  ['null as a value', { a: { b: 1 } }, { a: null }, { a: null }],
  ['another kind by replacing', { a: [1], b: 'x' }, { a: { c: 1 }, b: [1] }, { a: { c: 1 }, b: [1] }],
])('merges %s', (_, target, source, expected) => {
  mergeInto(target, source);
  expect(target).toEqual(expected);
});
