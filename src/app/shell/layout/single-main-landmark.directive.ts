import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

/**
 * Removes `role="main"` from each `ion-content` inside. Otherwise, a screen reader would announce a second main
 * landmark.
 */
@Directive({ selector: 'main[pvSingleMainLandmark]' })
export class SingleMainLandmarkDirective {
  constructor() {
    const observer = new MutationObserver((changes) => {
      for (const { target } of changes) {
        if (target instanceof Element && target.matches('ion-content[role=main]')) target.removeAttribute('role');
      }
    });
    observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement, {
      subtree: true,
      attributeFilter: ['role'],
    });
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }
}
