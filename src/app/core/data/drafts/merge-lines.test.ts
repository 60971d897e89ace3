import { expect, it } from 'vitest';
import { mergeLines } from './merge-lines';

it.each([
  ['a correction here and a new line there', 'The plan', 'Teh plan', 'Teh plan\nBuses', 'The plan\nBuses'],
  ['changes to neighbouring lines', 'One!\nTwo', 'One\nTwo', 'One\nTwo?', 'One!\nTwo?'],
  [
    'a line deleted here and a new line there',
    'One\nThree',
    'One\nTwo\nThree',
    'One\nTwo\nThree\nFour',
    'One\nThree\nFour',
  ],
  ['a line deleted there and a correction here', 'One\nTwo\nThree!', 'One\nTwo\nThree', 'One\nThree', 'One\nThree!'],
  ['new lines at both ends', 'Zero\nOne', 'One', 'One\nTwo', 'Zero\nOne\nTwo'],
  ['new lines at the same place', 'One\nMine', 'One', 'One\nTheirs', 'One\nTheirs\nMine'],
  ['the same new line on both sides', 'One\nTwo', 'One', 'One\nTwo', 'One\nTwo'],
  ['a new line that extends the one added there', 'One\nTwo and more', 'One', 'One\nTwo', 'One\nTwo and more'],
  [
    'conflicting changes to the same line',
    'One\nMine\nThree',
    'One\nTwo\nThree',
    'One\nTheirs\nThree',
    'One\n<Theirs|Mine>\nThree',
  ],
  ['a change here to a line deleted there', 'One\nTwo!', 'One\nTwo', 'One', 'One\n<|Two!>'],
  [
    'one long change here that overlaps two there',
    'A\nB\nC',
    'One\nTwo\nThree',
    'One!\nTwo\nThree!',
    '<One!\nTwo\nThree!|A\nB\nC>',
  ],
  ['two new texts without a common version', 'My\n\nown', '', 'Theirs\n\ntoo', '<Theirs\n\ntoo|My\n\nown>'],
])('mergeLines merges %s', (_, mine, before, theirs, merged) => {
  expect(mergeLines(mine, before, theirs, (their, own) => `<${their}|${own}>`)).toBe(merged);
});
