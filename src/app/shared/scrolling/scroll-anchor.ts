/** Returns the nearest scroll container, even if it is inside the shadow DOM of `ion-content`. */
export function scrollParent(element: Element): Element | undefined {
  const parent = element.assignedSlot ?? element.parentElement;
  if (!parent) return undefined;
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollParent(parent);
}

/** Returns all scroll containers around the element, starting with the nearest. */
export function scrollParents(element: Element): Element[] {
  const parent = scrollParent(element);
  return parent ? [parent, ...scrollParents(parent)] : [];
}

/**
 * Remembers the positions of the visible rows. After rows above them have changed, call the returned function to scroll
 * the visible rows back into place. Safari has no scroll anchoring, and other browsers have none at the very top.
 */
export function anchorRows(list: Element): () => void {
  const scroller = scrollParent(list);
  if (!scroller) return () => undefined;

  const viewTop = scroller.getBoundingClientRect().top;
  const rows = Array.from(list.querySelectorAll('li, [role="listitem"]'), (row) => ({
    row,
    box: row.getBoundingClientRect(),
  })).filter(({ box }) => box.bottom > viewTop);

  return () => {
    const anchor = rows.find(({ row }) => row.isConnected);
    const shift = anchor ? anchor.row.getBoundingClientRect().top - anchor.box.top : 0;
    if (shift !== 0) scroller.scrollTop += shift;
  };
}
