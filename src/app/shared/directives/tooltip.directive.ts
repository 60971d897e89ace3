import { DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';

type Placement = 'top' | 'bottom' | 'start' | 'end';

const GAP = 8;

/**
 * Shows a tooltip on hover and keyboard focus. The tooltip is hidden from screen readers, so the host needs its own
 * label.
 */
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
  private visibleTooltip?: AbortController;

  /** The translated text. If empty, there is no tooltip. */
  readonly pvTooltip = input<string | null>();
  readonly pvTooltipPlacement = input<Placement>('bottom');
  readonly pvTooltipDelay = input(0);
  /** A CSS class by which an event's own style sheet can select the tooltip. */
  readonly pvTooltipClass = input('');

  constructor() {
    inject(DestroyRef).onDestroy(() => this.hide());
  }

  protected onFocus(): void {
    if (this.host.matches(':focus-visible')) this.showSoon();
  }

  /** Call this on click if the button does nothing but show its tooltip. By default, a click hides the tooltip. */
  showSoon(): void {
    this.hide();
    this.timer = setTimeout(() => this.show(), this.pvTooltipDelay());
  }

  protected hide(): void {
    clearTimeout(this.timer);
    this.visibleTooltip?.abort();
  }

  private show(): void {
    const textContent = this.pvTooltip();
    if (!textContent) return;
    const className = `pv-tooltip ${this.pvTooltipClass()}`;
    const tooltip = Object.assign(document.createElement('div'), { className, textContent });
    tooltip.setAttribute('aria-hidden', 'true');
    document.body.append(tooltip);
    this.place(tooltip);

    this.visibleTooltip = new AbortController();
    const { signal } = this.visibleTooltip;
    signal.addEventListener('abort', () => tooltip.remove());
    for (const type of ['scroll', 'keydown', 'pointerdown']) {
      document.addEventListener(type, () => this.hide(), { capture: true, signal });
    }
  }

  private place(tooltip: HTMLElement): void {
    const host = this.host.getBoundingClientRect();
    const { width, height } = tooltip.getBoundingClientRect();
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
    tooltip.style.left = keepInside(x, innerWidth - width);
    tooltip.style.top = keepInside(y, innerHeight - height);
  }
}
