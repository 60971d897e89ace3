/** Letting go of a selection is a click too, which must not count as a tap on what lies under it. */
export function isSelectingText(): boolean {
  return getSelection()?.isCollapsed === false;
}
