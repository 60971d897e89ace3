import { LiveAnnouncer } from '@angular/cdk/a11y';
import { afterNextRender, effect, ElementRef, inject, Injector, type Signal } from '@angular/core';
import { takeFocus } from './take-focus';

const DURATION_MS = 6000;

/**
 * For a component whose content is replaced while people are in it, as a live poll's question is by the next. Whoever
 * had the focus in the old content goes on from the new. Everybody else hears what has come.
 *
 * `shown` names the content, and is `undefined` until there is any. In the template, `data-news` marks what takes the
 * focus or is read out.
 */
export function focusOrAnnounceContent(shown: Signal<string | number | undefined>): void {
  const announcer = inject(LiveAnnouncer);
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const injector = inject(Injector);
  let before: string | number | undefined;
  // Safari gives the focus of a tapped button to what is around it.
  host.tabIndex = -1;

  // Runs before the new content is drawn, while the focus is still in the old.
  effect(() => {
    const hasReplaced = before !== undefined;
    before = shown();
    if (!hasReplaced || before === undefined) return;
    const hadFocus = host.contains(document.activeElement);
    afterNextRender(
      () => {
        const news = [...host.querySelectorAll('[data-news]')].find((part) => !part.closest('[hidden]')) ?? host;
        // An element that is reused for the next question may already have the focus, and is then not read out.
        const isSilent = !hadFocus || document.activeElement === news;
        if (hadFocus) {
          takeFocus(news);
          host.firstElementChild?.scrollIntoView({ block: 'nearest' });
        }
        if (isSilent) {
          void announcer.announce(news.getAttribute('aria-label') ?? news.textContent.trim(), 'polite', DURATION_MS);
        }
      },
      { injector },
    );
  });
}
