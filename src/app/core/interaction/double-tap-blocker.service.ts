import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';

/** Longer than the pause within a slow double tap. A finger that is on its way down by then needs no more either. */
const BLOCK_MS = 700;
/** Two taps of a double tap are closer together, and the buttons of two rows further apart. */
const MAX_DISTANCE_PX = 24;
const BUTTON = 'a, button, ion-button, [role=button]';
/**
 * These switch as often as they are tapped. A label passes its tap on to its field, as a second one on the same spot.
 */
const FIELD = 'label, input';
/** These let taps through as soon as they close, long before they have gone. */
const OVERLAY = 'ion-alert, ion-modal, ion-popover, pv-notification';

interface Tap {
  target: Element;
  /** What the target said. */
  state: string;
  x: number;
  y: number;
  /** When the target was tapped. If the server's answer takes it away or covers it later, when that happened. */
  time: number;
  /** When the finger was there. A slow phone may be busy for longer than a moment before it hears of the next tap. */
  timeStamp: number;
}

/**
 * The second half of a double tap would hit what the first has brought: the next row, as the tapped one has gone, a
 * menu that opens over its button, or the page behind a closed dialog. Or it would switch back what the first has
 * switched. So for a moment, a finger or mouse does nothing on the spot of something that was tapped and has gone, is
 * covered or says something else.
 */
@Service()
export class DoubleTapBlockerService {
  private readonly destroyRef = inject(DestroyRef);
  private lastTap?: Tap;
  private readonly surroundings = new MutationObserver(() => {
    if (!this.lastTap || this.lastTap.target.isConnected) return;
    this.lastTap.time = Date.now();
    this.surroundings.disconnect();
  });

  constructor() {
    // Listens before everything else does, so that it can stop a tap.
    fromEvent<PointerEvent>(window, 'click', { capture: true })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((click) => this.onClick(click));
    // After scrolling, going back or typing, the next tap has been aimed anew, and counts.
    merge(...['pointercancel', 'popstate', 'keydown'].map((type) => fromEvent(window, type, { capture: true })))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => (this.lastTap = undefined));
    // A slow network brings a dialog or menu long after the tap that asked for it, and just before an impatient second
    // one.
    merge(...['willPresent', 'ionWillOpen'].map((type) => fromEvent(window, type)))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        if (this.lastTap) this.lastTap.time = Date.now();
      });
    this.destroyRef.onDestroy(() => this.surroundings.disconnect());
  }

  private onClick(click: PointerEvent): void {
    // This click comes from a key or a script.
    if (click.detail === 0) return;
    if (this.lastTap && isSecondTap(click, this.lastTap)) {
      click.preventDefault();
      click.stopImmediatePropagation();
    } else {
      this.remember(click);
    }
  }

  private remember({ target, clientX: x, clientY: y, timeStamp }: PointerEvent): void {
    this.surroundings.disconnect();
    this.lastTap = undefined;
    if (!(target instanceof Element) || target.closest(FIELD)) return;
    // Cards and what lies around a dialog answer taps, too.
    const tapped = target.closest(BUTTON) ?? target;
    this.lastTap = { target: tapped, state: stateOf(tapped), x, y, time: Date.now(), timeStamp };
    // Looks for what takes the target away, but not with its whole dialog or card: the moment then begins with the tap.
    for (let around: Element | null = tapped; around && !around.matches(OVERLAY); around = around.parentElement)
      this.surroundings.observe(around, { childList: true });
  }
}

function isSecondTap({ target, clientX, clientY, detail, pointerType, timeStamp }: PointerEvent, first: Tap): boolean {
  return (
    Math.hypot(clientX - first.x, clientY - first.y) < MAX_DISTANCE_PX &&
    Math.min(Date.now() - first.time, timeStamp - first.timeStamp) < BLOCK_MS &&
    // With a mouse, the system counts the clicks of a double click, at the speed that its user has set.
    (pointerType !== 'mouse' || detail > 1) &&
    // A target that has moved, but is still under the finger, may be tapped again.
    (first.target.contains(target as Node) ? stateOf(first.target) !== first.state : hasGone(first))
  );
}

const stateOf = ({ ariaLabel, ariaPressed, ariaExpanded, textContent }: Element) =>
  [ariaLabel, ariaPressed, ariaExpanded, textContent].join();

const hasGone = ({ target, x, y }: Tap) => !target.contains(document.elementFromPoint(x, y));
