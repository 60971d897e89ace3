/** Whether text is selected. The click that ends a selection must not count as a tap on the element below. */
export function isSelectingText(): boolean {
  return getSelection()?.isCollapsed === false;
}
