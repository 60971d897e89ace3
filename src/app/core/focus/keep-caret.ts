import { diffIndices } from 'node-diff3';

/** Changes what the field with the focus shows, and leaves the caret where it was among its user's words. */
export function keepCaret(change: () => void): void {
  const field = document.activeElement;
  const isText = field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement;
  // Fields for e-mail addresses or numbers have no caret to ask for.
  if (!isText || field.selectionStart === null || field.selectionEnd === null) {
    change();
    return;
  }
  const { value, selectionStart, selectionEnd, selectionDirection } = field;
  change();
  if (field.value === value) return;
  const moved = (position: number) => findPlace(value, position, field.value);
  field.setSelectionRange(moved(selectionStart), moved(selectionEnd), selectionDirection ?? undefined);
}

const wordsOf = (text: string) => `${text}\n`.match(/\S*\s/g) ?? [];

/** Finds a place of a text in its next version: in the same word or, if that has changed, as far from the change's start. */
function findPlace(before: string, position: number, after: string): number {
  let moved = position;
  for (const { buffer1, buffer1Content, buffer2Content } of diffIndices(wordsOf(before), wordsOf(after))) {
    const start = wordsOf(before).slice(0, buffer1[0]).join('').length;
    const [length, newLength] = [buffer1Content.join('').length, buffer2Content.join('').length];
    if (start + length <= position) moved += newLength - length;
    else if (start < position) moved -= Math.max(0, position - start - newLength);
  }
  return moved;
}
