import { LiveAnnouncer } from '@angular/cdk/a11y';
import { afterNextRender, effect, ElementRef, inject, Injector, type Signal } from '@angular/core';
import { takeFocus } from './take-focus';

const ANNOUNCEMENT_DURATION_MS = 6000;

/**
 * For a component whose content is replaced while it is visible, such as a live poll's question. If the old content had
 * the focus, the new content gets it. Otherwise, screen readers announce the new content.
 *
 * The signal `contentId` is `undefined` until there is content. In the template, `data-news` marks the element that
 * gets the focus or is announced.
 */
export function focusOrAnnounceContent(contentId: Signal<string | number | undefined>): void {
  const announcer = inject(LiveAnnouncer);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const injector = inject(Injector);
  let lastId: string | number | undefined;
  // Makes the host focusable, because Safari doesn't focus a clicked button, but the nearest focusable element around
  // it.
  host.tabIndex = -1;

  // Runs before the new content is rendered, while the focus is still in the old content.
  effect(() => {
    const hasReplaced = lastId !== undefined;
    lastId = contentId();
    if (!hasReplaced || lastId === undefined) return;
    const hadFocus = host.contains(document.activeElement);
    afterNextRender(
      () => {
        const newContent = [...host.querySelectorAll('[data-news]')].find((part) => !part.closest('[hidden]')) ?? host;
        // If the element is reused for the new content, it may already have the focus. Screen readers then don't
        // announce it by themselves.
        const isSilent = !hadFocus || document.activeElement === newContent;
        if (hadFocus) {
          takeFocus(newContent);
          host.firstElementChild?.scrollIntoView({ block: 'nearest' });
        }
        if (isSilent) {
          void announcer.announce(
            newContent.getAttribute('aria-label') ?? newContent.textContent.trim(),
            'polite',
            ANNOUNCEMENT_DURATION_MS,
          );
        }
      },
      { injector },
    );
  });
}
