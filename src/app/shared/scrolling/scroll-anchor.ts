/** The element that scrolls this one, be it inside Ionic's content area. */
export function scrollParent(element: Element): Element | undefined {
  const parent = element.assignedSlot ?? element.parentElement;
  if (!parent) return undefined;
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollParent(parent);
}

/** Every element that moves this one by scrolling, the nearest first. */
export function scrollParents(element: Element): Element[] {
  const parent = scrollParent(element);
  return parent ? [parent, ...scrollParents(parent)] : [];
}

/**
 * Notes where a list's rows stand. Once rows above them have come or gone, the function returned scrolls them back into
 * place: Safari never does so itself, and no browser does at the very top of a list.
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
