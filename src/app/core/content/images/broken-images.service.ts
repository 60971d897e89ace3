import { inject, Service, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { filter, merge } from 'rxjs';

/** Remembers which pictures have failed to load, until the next page or another try. */
@Service()
export class BrokenImagesService {
  private readonly lost = signal<ReadonlySet<string>>(new Set());

  constructor() {
    // The event does not bubble, but the document sees it on its way down.
    document.addEventListener(
      'error',
      ({ target }) => {
        const url = target instanceof HTMLImageElement && target.getAttribute('src');
        if (url) this.lost.update((urls) => new Set(urls).add(url));
      },
      true,
    );
    const nextPage$ = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));
    merge(nextPage$, inject(ReadRetryService).tryAgain$).subscribe(() => {
      // A lost picture that is still in the page stays on the list, as the browser would not report it again.
      const shown = Array.from(document.images, (image) => image.getAttribute('src'));
      this.lost.update((urls) => new Set([...urls].filter((url) => shown.includes(url))));
    });
  }

  has(url: string): boolean {
    return this.lost().has(url);
  }
}
