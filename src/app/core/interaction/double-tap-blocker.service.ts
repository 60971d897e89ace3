import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';

/** How long further taps are ignored. Longer than the interval of a slow double tap. */
const BLOCK_MS = 700;
/** The taps of a double tap are closer together than this, and the buttons of two rows are further apart. */
const MAX_DISTANCE_PX = 24;
const BUTTON = 'a, button, ion-button, [role=button]';
/**
 * A tap on these elements never blocks the next one. A label forwards its tap to its field, as a second click on the
 * same spot.
 */
const FIELD = 'label, input';
/**
 * If a tap closes one of these overlays, the block starts at the tap, not when the overlay is removed, because a
 * closing overlay already lets taps through.
 */
const OVERLAY = 'ion-alert, ion-modal, ion-popover, pv-notification';

interface Tap {
  target: Element;
  /** The target's text and ARIA state. */
  state: string;
  x: number;
  y: number;
  /** The time of the tap. If the target is removed or covered later, this becomes the time of that change. */
  time: number;
  /** When the browser registered the tap. On a slow phone, this is long before the event handler runs. */
  timeStamp: number;
}

/**
 * Ignores taps for a moment at the spot where a tapped element was removed, covered or changed. Otherwise, the second
 * tap of a double tap could hit the wrong element. For example, the first tap deletes a row, and the next row moves
 * under the finger, or it closes a dialog over the page. A second tap could also undo the first, as with a switch.
 */
@Service()
export class DoubleTapBlockerService {
  private readonly destroyRef = inject(DestroyRef);
  private lastTap?: Tap;
  private readonly removalObserver = new MutationObserver(() => {
    if (!this.lastTap || this.lastTap.target.isConnected) return;
    this.lastTap.time = Date.now();
    this.removalObserver.disconnect();
  });

  constructor() {
    // Listens before everything else does, so that it can stop a tap.
    fromEvent<PointerEvent>(window, 'click', { capture: true })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((click) => this.onClick(click));
    // After the user has scrolled, gone back or typed, the next tap is intentional.
    merge(...['pointercancel', 'popstate', 'keydown'].map((type) => fromEvent(window, type, { capture: true })))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => (this.lastTap = undefined));
    // On a slow network, a dialog or menu may open long after the tap, and just before an impatient second tap. If it
    // does, the block starts again.
    merge(...['willPresent', 'ionWillOpen'].map((type) => fromEvent(window, type)))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        if (this.lastTap) this.lastTap.time = Date.now();
      });
    this.destroyRef.onDestroy(() => this.removalObserver.disconnect());
  }

  private onClick(click: PointerEvent): void {
    // Ignores clicks that come from a key press or a script.
    if (click.detail === 0) return;
    if (this.lastTap && isSecondTap(click, this.lastTap)) {
      click.preventDefault();
      click.stopImmediatePropagation();
    } else {
      this.remember(click);
    }
  }

  private remember({ target, clientX: x, clientY: y, timeStamp }: PointerEvent): void {
    this.removalObserver.disconnect();
    this.lastTap = undefined;
    if (!(target instanceof Element) || target.closest(FIELD)) return;
    // Tracks the tapped element itself if it isn't in a button, because cards and a dialog's backdrop react to taps,
    // too.
    const tapped = target.closest(BUTTON) ?? target;
    this.lastTap = { target: tapped, state: stateOf(tapped), x, y, time: Date.now(), timeStamp };
    // Detects when the target or an element around it is removed. If its whole dialog or notification is removed, the
    // block starts at the tap instead.
    for (let around: Element | null = tapped; around && !around.matches(OVERLAY); around = around.parentElement)
      this.removalObserver.observe(around, { childList: true });
  }
}

function isSecondTap({ target, clientX, clientY, detail, pointerType, timeStamp }: PointerEvent, first: Tap): boolean {
  return (
    Math.hypot(clientX - first.x, clientY - first.y) < MAX_DISTANCE_PX &&
    Math.min(Date.now() - first.time, timeStamp - first.timeStamp) < BLOCK_MS &&
    // Blocks a mouse click only if the operating system treats it as part of a double click.
    (pointerType !== 'mouse' || detail > 1) &&
    // Allows another tap on the same element if its text and ARIA state are unchanged.
    (first.target.contains(target as Node) ? stateOf(first.target) !== first.state : hasGone(first))
  );
}

const stateOf = ({ ariaLabel, ariaPressed, ariaExpanded, textContent }: Element) =>
  [ariaLabel, ariaPressed, ariaExpanded, textContent].join();

const hasGone = ({ target, x, y }: Tap) => !target.contains(document.elementFromPoint(x, y));
