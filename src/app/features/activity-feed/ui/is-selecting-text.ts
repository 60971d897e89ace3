/** Whether text is selected. Letting go of it is a click too, but must not count as a tap on what lies under it. */
export function isSelectingText(): boolean {
  return getSelection()?.isCollapsed === false;
}
