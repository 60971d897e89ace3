import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';

/** Longer than between the halves of a slow double tap, and than a finger on its way needs to be held back. */
const MOMENT_MS = 700;
/** Two taps of a double tap are closer together, and the buttons of two rows further apart. */
const SPOT_PX = 24;
const TAPPABLE = 'a, button, ion-button, label, [role=button]';

interface Tap {
  target: Element;
  /** Where the target was. */
  box: DOMRect;
  x: number;
  y: number;
  /** When it was tapped or, since the server may take its time, when it went. */
  time: number;
}

/**
 * A tap that takes a row away brings the next one under the finger, which a double tap would then answer too. So
 * whatever takes the place of something tapped is deaf for a moment, on that spot and to fingers and mice only.
 */
@Service()
export class SecondTapService {
  private readonly destroyRef = inject(DestroyRef);
  private last?: Tap;
  private readonly surroundings = new MutationObserver(() => {
    if (!this.last || this.last.target.isConnected) return;
    this.last.time = Date.now();
    this.surroundings.disconnect();
  });

  constructor() {
    // Ahead of everything else that hears taps.
    fromEvent<PointerEvent>(window, 'click', { capture: true })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((click) => this.onClick(click));
    // Whoever scrolls, goes back or types between two taps aims anew.
    merge(...['pointercancel', 'popstate', 'keydown'].map((type) => fromEvent(window, type, { capture: true })))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => (this.last = undefined));
    this.destroyRef.onDestroy(() => this.surroundings.disconnect());
  }

  private onClick(click: PointerEvent): void {
    // A key's click, or a script's.
    if (click.detail === 0) return;
    if (this.last && isSecond(click, this.last)) {
      click.preventDefault();
      click.stopImmediatePropagation();
    } else {
      this.remember(click);
    }
  }

  private remember({ target, clientX: x, clientY: y }: PointerEvent): void {
    this.surroundings.disconnect();
    const tapped = target instanceof Element ? target.closest(TAPPABLE) : null;
    this.last = tapped ? { target: tapped, box: tapped.getBoundingClientRect(), x, y, time: Date.now() } : undefined;
    for (let around = tapped?.parentElement; around; around = around.parentElement)
      this.surroundings.observe(around, { childList: true });
  }
}

function isSecond({ clientX, clientY, detail, pointerType }: PointerEvent, first: Tap): boolean {
  return (
    Math.hypot(clientX - first.x, clientY - first.y) < SPOT_PX &&
    Date.now() - first.time < MOMENT_MS &&
    // Of a mouse the system knows what its user means by a double click.
    (pointerType !== 'mouse' || detail > 1) &&
    hasGone(first)
  );
}

function hasGone({ target, box }: Tap): boolean {
  const { left, top } = target.getBoundingClientRect();
  return !target.isConnected || Math.hypot(left - box.left, top - box.top) > SPOT_PX;
}
