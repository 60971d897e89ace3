import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { takeFocus } from '@core/interaction/take-focus';
import { fromEvent } from 'rxjs';

/** A list's row, or a part that `focusOrAnnounceContent` hands the focus to. */
const ROW = 'li, [data-news]';
/** Whoever replaces a page or closes a dialog sees to the focus. */
const PAGE_OR_OVERLAY = 'main, ion-modal, ion-popover';

interface FocusedControl {
  control: Element;
  /** The control, or Ionic's wrapper around it. */
  target: Element;
  /** What the control is in, from its row outwards. */
  around: Element[];
  /** The row's place in its list. */
  index: number;
}

/**
 * Rows move and go while somebody is in them: others vote, or a request has been answered. Each time, the browser drops
 * the focus. So a control that has moved gets it back. If it is gone or disabled, its row takes the focus, and if that
 * is gone too, the next row. A list does nothing for this.
 */
@Service()
export class RowFocusService {
  private focused?: FocusedControl;
  private readonly changes = new MutationObserver((changes) => {
    if (this.focused) keepFocus(this.focused, changes);
  });

  constructor() {
    fromEvent<FocusEvent>(document, 'focusin')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.trackFocus(event));
    // A tap beside the control takes the focus away on purpose.
    fromEvent<PointerEvent>(document, 'pointerdown', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (this.focused && !event.composedPath().includes(this.focused.control)) this.release();
      });
    inject(DestroyRef).onDestroy(() => this.release());
  }

  private trackFocus(event: FocusEvent): void {
    this.release();
    // Ionic's button is only a wrapper around the one that takes the focus, and is disabled.
    const [control] = event.composedPath();
    const { target } = event;
    const row = target instanceof Element ? target.closest(ROW) : null;
    if (!row || !(target instanceof Element) || !(control instanceof Element)) return;
    const around: Element[] = [];
    for (let part: Element | null = target; part && !part.matches(PAGE_OR_OVERLAY); part = part.parentElement) {
      if (part !== control) this.changes.observe(part, { childList: true });
      if (part.contains(row)) around.push(part);
    }
    this.changes.observe(control, { attributeFilter: ['disabled'] });
    this.focused = { control, target, around, index: placeOf(row) };
  }

  private release(): void {
    this.changes.disconnect();
    this.focused = undefined;
  }
}

function keepFocus(focused: FocusedControl, changes: MutationRecord[]): void {
  const { control, target, around } = focused;
  const [row, list] = around;
  if (row?.isConnected) focused.index = placeOf(row);
  const isDisabled = control.matches(':disabled');
  // Whoever closes a phone's keyboard lets go of a field that stays where it is.
  const isRemoved = changes.some(({ removedNodes }) => [...removedNodes].some((node) => node.contains(target)));
  if (!isDisabled && (!isRemoved || document.activeElement !== document.body)) return;

  const rows = list ? rowsOf(list) : [];
  const candidates = [
    isDisabled ? undefined : control,
    row,
    rows[focused.index] ?? rows.at(-1),
    ...around.filter((part) => part.hasAttribute('tabindex')),
  ];
  candidates.some((candidate) => candidate?.isConnected && takeFocus(candidate));
}

const rowsOf = (list: Element) => [...list.children].filter((child) => child.matches(ROW));
const placeOf = (row: Element) => (row.parentElement ? rowsOf(row.parentElement).indexOf(row) : 0);
