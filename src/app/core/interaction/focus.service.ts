import { FocusTrapFactory, type FocusTrap } from '@angular/cdk/a11y';
import { inject, Service } from '@angular/core';
import { mayTakeFocus } from './may-take-focus';

@Service()
export class FocusService {
  private readonly traps = inject(FocusTrapFactory);

  async trapFocusByElementId(id: string): Promise<FocusTrap | undefined> {
    const element = document.getElementById(id);
    return element ? this.trapFocusOnElement(element) : undefined;
  }

  /** Moves focus into the element and keeps Tab inside it until the caller destroys the trap. */
  async trapFocusOnElement(element: HTMLElement): Promise<FocusTrap> {
    const trap = this.traps.create(element);
    await trap.focusInitialElementWhenReady();
    return trap;
  }

  focusElementById(id: string): HTMLElement | undefined {
    return this.focusElementBySelector(`#${CSS.escape(id)}`);
  }

  focusElementBySelector(selector: string): HTMLElement | undefined {
    const match = document.querySelector<HTMLElement>(selector);
    // Ionic's button is only a wrapper. The native button inside it takes the focus.
    const element = match?.shadowRoot?.querySelector<HTMLElement>('.button-native') ?? match;
    if (mayTakeFocus()) element?.focus();
    return element ?? undefined;
  }
}
