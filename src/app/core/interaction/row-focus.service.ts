import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { takeFocus } from '@core/interaction/take-focus';
import { fromEvent } from 'rxjs';

/** A list's row, or an element that `focusOrAnnounceContent` focuses. */
const ROW = 'li, [data-news]';
/**
 * Only changes inside these elements are handled, because the code that replaces a page or closes a dialog moves the
 * focus itself.
 */
const PAGE_OR_OVERLAY = 'main, ion-modal, ion-popover';

interface FocusedControl {
  control: Element;
  /** The control, or Ionic's wrapper around it. */
  target: Element;
  /** The control's ancestors, from its row outwards. */
  ancestors: Element[];
  /** The row's index in its list. */
  index: number;
}

/**
 * Keeps the focus when a list changes, such as after other users' votes or a response. If a focused control moves, the
 * browser drops the focus, and this service restores it. If the control is removed or disabled, its row gets the focus.
 * If the row is removed, too, the next row gets the focus. Lists need no code for it.
 */
@Service()
export class RowFocusService {
  private focused?: FocusedControl;
  private readonly changeObserver = new MutationObserver((changes) => {
    if (this.focused) keepFocus(this.focused, changes);
  });

  constructor() {
    fromEvent<FocusEvent>(document, 'focusin')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.trackFocus(event));
    // After a tap outside the control, the control must not get the focus back.
    fromEvent<PointerEvent>(document, 'pointerdown', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (this.focused && !event.composedPath().includes(this.focused.control)) this.stopTracking();
      });
    inject(DestroyRef).onDestroy(() => this.stopTracking());
  }

  private trackFocus(event: FocusEvent): void {
    this.stopTracking();
    // Ionic's button is only a wrapper. The native button inside it takes the focus, and is the one that gets disabled.
    const [control] = event.composedPath();
    const { target } = event;
    const row = target instanceof Element ? target.closest(ROW) : null;
    if (!row || !(target instanceof Element) || !(control instanceof Element)) return;
    const ancestors: Element[] = [];
    for (let part: Element | null = target; part && !part.matches(PAGE_OR_OVERLAY); part = part.parentElement) {
      if (part !== control) this.changeObserver.observe(part, { childList: true });
      if (part.contains(row)) ancestors.push(part);
    }
    this.changeObserver.observe(control, { attributeFilter: ['disabled'] });
    this.focused = { control, target, ancestors, index: rowIndexOf(row) };
  }

  private stopTracking(): void {
    this.changeObserver.disconnect();
    this.focused = undefined;
  }
}

function keepFocus(focused: FocusedControl, changes: MutationRecord[]): void {
  const { control, target, ancestors } = focused;
  const [row, list] = ancestors;
  if (row?.isConnected) focused.index = rowIndexOf(row);
  const isDisabled = control.matches(':disabled');
  // Checks that the control was removed, because closing a phone's keyboard also removes the focus from a field.
  const isRemoved = changes.some(({ removedNodes }) => [...removedNodes].some((node) => node.contains(target)));
  if (!isDisabled && (!isRemoved || document.activeElement !== document.body)) return;

  const rows = list ? rowsOf(list) : [];
  const candidates = [
    isDisabled ? undefined : control,
    row,
    rows[focused.index] ?? rows.at(-1),
    ...ancestors.filter((part) => part.hasAttribute('tabindex')),
  ];
  candidates.some((candidate) => candidate?.isConnected && takeFocus(candidate));
}

const rowsOf = (list: Element) => [...list.children].filter((child) => child.matches(ROW));
const rowIndexOf = (row: Element) => (row.parentElement ? rowsOf(row.parentElement).indexOf(row) : 0);
