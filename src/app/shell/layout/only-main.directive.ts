import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

/** Every `ion-content` calls itself the main landmark. Inside the real one, a screen reader would announce two. */
@Directive({ selector: 'main[pvOnlyMain]' })
export class OnlyMainDirective {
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
