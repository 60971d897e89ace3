import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';
import { scrollToFragment } from './scroll-to-fragment';
import { UrlUtilityService } from './url-utility.service';

/**
 * Opens every clicked link in the document with `UrlUtilityService`, including links that organisers and attendees have
 * written.
 */
@Service()
export class LinkClickInterceptor {
  private readonly destroyRef = inject(DestroyRef);
  private readonly urls = inject(UrlUtilityService);

  startIntercepting(): void {
    fromEvent(document, 'click')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((click) => this.interceptHref(click));
  }

  private interceptHref(click: Event): void {
    const anchor = click.target instanceof Element ? click.target.closest('a') : null;
    // If the default is prevented, a router link has already navigated.
    if (!anchor || click.defaultPrevented) return;
    click.stopPropagation();
    click.preventDefault();
    const href = anchor.getAttribute('href');
    if (href?.startsWith('#')) scrollToFragment(anchor);
    else void this.urls.open(href);
  }
}
