import { expect, it } from 'vitest';
import { keepCaret } from './keep-caret';

// The caret stands at the "|".
it.each([
  ['One\nTw|o', 'Zero\nOne!\nTwo\nThree', 'Zero\nOne!\nTw|o\nThree'],
  ['One tw|o', 'One, two', 'One, tw|o'],
  ['One tw|o', 'One two three', 'One tw|o three'],
  ['One|', 'One\nTwo', 'One|\nTwo'],
  ['One\nTwo|', 'One', 'One|'],
  ['|', 'One', '|One'],
])('in %j it stays among its words when the text becomes %j', (before, after, expected) => {
  const field = document.body.appendChild(document.createElement('textarea'));
  field.value = before.replace('|', '');
  field.focus();
  const place = before.indexOf('|');
  field.setSelectionRange(place, place);
  keepCaret(() => (field.value = after));
  expect(`${after.slice(0, field.selectionStart)}|${after.slice(field.selectionEnd)}`).toBe(expected);
  field.remove();
});
