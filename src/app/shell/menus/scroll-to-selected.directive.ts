import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { observeSize } from '@core/device/browser/observe-size';

@Directive({ selector: '[pvScrollToSelected]' })
export class ScrollToSelectedDirective {
  private readonly list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly selectedModule = input<number>();

  constructor() {
    // Scrolls whenever the list is resized: when the menu opens, and when the banner above the list has loaded.
    observeSize(this.list)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.selectedEntry) this.list.scrollTop = 0;
        this.scrollToEntry();
      });
    // A menu next to the page stays open when the page changes, so its list scrolls to the entry of the new page. But
    // the list doesn't scroll while the mouse is over it, because the user may be reading it.
    afterRenderEffect(() => {
      this.selectedModule();
      if (!this.list.matches(':hover')) this.scrollToEntry();
    });
  }

  private get selectedEntry(): Element | null {
    return this.list.querySelector('.selected');
  }

  private scrollToEntry(): void {
    if (!this.selectedEntry) return;
    // Sets `scrollTop`, because `scrollIntoView` would also scroll the elements around a menu that is still sliding in.
    const menu = this.list.getBoundingClientRect();
    const { top, bottom } = this.selectedEntry.getBoundingClientRect();
    if (top < menu.top || bottom > menu.bottom) this.list.scrollTop += (top + bottom - menu.top - menu.bottom) / 2;
  }
}
