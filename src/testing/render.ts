import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';

/** Renders a component in the document, for behaviour that an end-to-end test can't trigger. */
export async function render<Component>(component: Type<Component>, inputs: Record<string, unknown> = {}) {
  const fixture = TestBed.createComponent(component);
  const element = fixture.nativeElement as HTMLElement;
  const update = async (changes: Record<string, unknown> = {}) => {
    for (const [name, value] of Object.entries(changes)) fixture.componentRef.setInput(name, value);
    await fixture.whenStable();
  };
  await update(inputs);

  return {
    instance: fixture.componentInstance,
    element,
    update,
    destroy: () => fixture.destroy(),
    text: () => element.textContent.replace(/\s+/g, ' ').trim(),
    find: (selector: string) => {
      const match = element.querySelector<HTMLElement>(selector);
      if (!match) throw new Error(`Nothing matches ${selector}.`);
      return match;
    },
  };
}
