import { expect, it } from 'vitest';
import { keepCaret } from './keep-caret';

// The "|" marks the caret.
it.each([
  ['One\nTw|o', 'Zero\nOne!\nTwo\nThree', 'Zero\nOne!\nTw|o\nThree'],
  ['One tw|o', 'One, two', 'One, tw|o'],
  ['One tw|o', 'One two three', 'One tw|o three'],
  ['One|', 'One\nTwo', 'One|\nTwo'],
  ['One\nTwo|', 'One', 'One|'],
  ['|', 'One', '|One'],
])('keepCaret keeps the caret of %j in place when the text changes to %j', (before, after, expected) => {
  const field = document.body.appendChild(document.createElement('textarea'));
  field.value = before.replace('|', '');
  field.focus();
  const position = before.indexOf('|');
  field.setSelectionRange(position, position);
  keepCaret(() => (field.value = after));
  expect(`${after.slice(0, field.selectionStart)}|${after.slice(field.selectionEnd)}`).toBe(expected);
  field.remove();
});
