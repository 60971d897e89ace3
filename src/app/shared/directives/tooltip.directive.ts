import { DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';

type Placement = 'top' | 'bottom' | 'start' | 'end';

const GAP = 8;

/** A hint for the mouse and the keyboard. It is hidden from assistive technology: the host needs its own label. */
@Directive({
  selector: '[pvTooltip]',
  exportAs: 'pvTooltip',
  host: {
    '(pointerenter)': '$event.pointerType === "mouse" ? showSoon() : undefined',
    '(focusin)': 'onFocus()',
    '(pointerleave)': 'hide()',
    '(focusout)': 'hide()',
    '(click)': 'hide()',
  },
})
export class TooltipDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private timer?: ReturnType<typeof setTimeout>;
  private shown?: AbortController;

  /** The translated text; nothing shows while it is empty. */
  readonly pvTooltip = input<string | null>();
  readonly pvTooltipPlacement = input<Placement>('bottom');
  readonly pvTooltipDelay = input(0);
  /** Names the hint for an event's own style sheet. */
  readonly pvTooltipClass = input('');

  constructor() {
    inject(DestroyRef).onDestroy(() => this.hide());
  }

  protected onFocus(): void {
    if (this.host.matches(':focus-visible')) this.showSoon();
  }

  /** For a button that has nothing else to do: call it on a click, which otherwise puts the hint away. */
  showSoon(): void {
    this.hide();
    this.timer = setTimeout(() => this.show(), this.pvTooltipDelay());
  }

  protected hide(): void {
    clearTimeout(this.timer);
    this.shown?.abort();
  }

  private show(): void {
    const textContent = this.pvTooltip();
    if (!textContent) return;
    const className = `pv-tooltip ${this.pvTooltipClass()}`;
    const tip = Object.assign(document.createElement('div'), { className, textContent });
    tip.setAttribute('aria-hidden', 'true');
    document.body.append(tip);
    this.place(tip);

    this.shown = new AbortController();
    const { signal } = this.shown;
    signal.addEventListener('abort', () => tip.remove());
    for (const type of ['scroll', 'keydown', 'pointerdown']) {
      document.addEventListener(type, () => this.hide(), { capture: true, signal });
    }
  }

  private place(tip: HTMLElement): void {
    const host = this.host.getBoundingClientRect();
    const { width, height } = tip.getBoundingClientRect();
    const centred = host.left + (host.width - width) / 2;
    const level = host.top + (host.height - height) / 2;
    const left = host.left - GAP - width;
    const right = host.right + GAP;
    const mirrored = getComputedStyle(this.host).direction === 'rtl';
    const { x, y } = {
      top: { x: centred, y: host.top - GAP - height },
      bottom: { x: centred, y: host.bottom + GAP },
      start: { x: mirrored ? right : left, y: level },
      end: { x: mirrored ? left : right, y: level },
    }[this.pvTooltipPlacement()];

    const keepInside = (position: number, room: number) => `${Math.max(GAP, Math.min(position, room - GAP))}px`;
    tip.style.left = keepInside(x, innerWidth - width);
    tip.style.top = keepInside(y, innerHeight - height);
  }
}
