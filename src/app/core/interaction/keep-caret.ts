/** Runs a change to the focused field's text, and keeps the caret at the same place in the text. */
export function keepCaret(change: () => void): void {
  const field = document.activeElement;
  const isText = field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement;
  // The caret can't be restored in fields for e-mail addresses or numbers, because they don't reveal its position.
  if (!isText || field.selectionStart === null || field.selectionEnd === null) {
    change();
    return;
  }
  const { value, selectionStart, selectionEnd, selectionDirection } = field;
  change();
  if (field.value === value) return;
  const moved = (position: number) => findCaretPosition(value, position, field.value);
  field.setSelectionRange(moved(selectionStart), moved(selectionEnd), selectionDirection ?? undefined);
}

/**
 * Finds the same position in the new text: in the same line if it still exists, otherwise relative to the unchanged
 * text around the change.
 */
export function findCaretPosition(before: string, position: number, after: string): number {
  const above = before.slice(0, position).split('\n');
  const column = above.at(-1)?.length ?? 0;
  const line = before.split('\n')[above.length - 1];
  const lines = after.split('\n');
  const starts = lines.map((_, row) => lines.slice(0, row).join('\n').length + Math.min(row, 1));
  const isNearer = (one: number, other: number) => Math.abs(one - position) - Math.abs(other - position);
  const [nearest] = starts
    .filter((_, row) => line && lines[row] === line)
    .map((start) => start + column)
    .sort(isNearer);
  if (nearest !== undefined) return nearest;

  let start = 0;
  let end = 0;
  const shorter = Math.min(before.length, after.length);
  while (start < shorter && before[start] === after[start]) start++;
  while (end < shorter - start && before.at(-1 - end) === after.at(-1 - end)) end++;
  if (position <= start) return position;
  return after.length - Math.min(end, before.length - position);
}
