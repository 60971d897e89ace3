import { expect, it } from 'vitest';
import { mergeLines } from './merge-lines';

it.each([
  ['a correction here, a new line there', 'The plan', 'Teh plan', 'Teh plan\nBuses', 'The plan\nBuses'],
  ['neighbouring lines', 'One!\nTwo', 'One\nTwo', 'One\nTwo?', 'One!\nTwo?'],
  ['a line deleted here stays away', 'One\nThree', 'One\nTwo\nThree', 'One\nTwo\nThree\nFour', 'One\nThree\nFour'],
  ['a line deleted there stays away', 'One\nTwo\nThree!', 'One\nTwo\nThree', 'One\nThree', 'One\nThree!'],
  ['new lines at both ends', 'Zero\nOne', 'One', 'One\nTwo', 'Zero\nOne\nTwo'],
  ['new lines at the same place', 'One\nMine', 'One', 'One\nTheirs', 'One\nTheirs\nMine'],
  ['the same new line', 'One\nTwo', 'One', 'One\nTwo', 'One\nTwo'],
  ['typed on from theirs', 'One\nTwo and more', 'One', 'One\nTwo', 'One\nTwo and more'],
  ['the same line', 'One\nMine\nThree', 'One\nTwo\nThree', 'One\nTheirs\nThree', 'One\n<Theirs|Mine>\nThree'],
  ['a change here of what was deleted there', 'One\nTwo!', 'One\nTwo', 'One', 'One\n<|Two!>'],
  [
    'one long change here over two there',
    'A\nB\nC',
    'One\nTwo\nThree',
    'One!\nTwo\nThree!',
    '<One!\nTwo\nThree!|A\nB\nC>',
  ],
  ['paragraphs that had nothing in common', 'My\n\nown', '', 'Theirs\n\ntoo', '<Theirs\n\ntoo|My\n\nown>'],
])('%s', (_, mine, before, theirs, merged) => {
  expect(mergeLines(mine, before, theirs, (their, own) => `<${their}|${own}>`)).toBe(merged);
});
