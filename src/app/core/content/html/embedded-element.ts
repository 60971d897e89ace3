import { InjectionToken, type Provider, type Type } from '@angular/core';

/** An element in the server's markup that a feature replaces with a component. The element's content is dropped. */
export interface EmbeddedElement {
  selector: string;
  load: () => Promise<Type<unknown>>;
}

export const EMBEDDED_ELEMENTS = new InjectionToken<EmbeddedElement[]>('Embedded elements', { factory: () => [] });

/** Each input of the component is set to the value of the attribute with the same name, which is a string. */
export function provideEmbeddedElement(element: EmbeddedElement): Provider {
  return { provide: EMBEDDED_ELEMENTS, useValue: element, multi: true };
}
