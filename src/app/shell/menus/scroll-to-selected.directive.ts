import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { observeSize } from '@core/device/browser/observe-size';

/** Scrolls a menu's list so that the selected entry is visible. */
@Directive({ selector: '[pvScrollToSelected]' })
export class ScrollToSelectedDirective {
  private readonly list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly selectedModule = input<number>();

  constructor() {
    // The list is resized when the menu opens, and again when the banner above it has loaded.
    observeSize(this.list)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.entry) this.list.scrollTop = 0;
        this.showEntry();
      });
    // A menu next to the page stays open when the page changes, so it scrolls to the new entry. But it doesn't scroll
    // under the mouse, since the user may be reading it.
    afterRenderEffect(() => {
      this.selectedModule();
      if (!this.list.matches(':hover')) this.showEntry();
    });
  }

  private get entry(): Element | null {
    return this.list.querySelector('.selected');
  }

  private showEntry(): void {
    if (!this.entry) return;
    // `scrollIntoView` would also scroll the elements around a menu that is still sliding in.
    const menu = this.list.getBoundingClientRect();
    const { top, bottom } = this.entry.getBoundingClientRect();
    if (top < menu.top || bottom > menu.bottom) this.list.scrollTop += (top + bottom - menu.top - menu.bottom) / 2;
  }
}
