import { inject, Service, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { filter, merge } from 'rxjs';

/** Remembers which images have failed to load, until the next page opens or the user retries. */
@Service()
export class BrokenImagesService {
  private readonly brokenUrls = signal<ReadonlySet<string>>(new Set());

  constructor() {
    // The `error` event doesn't bubble, so listen in the capture phase.
    document.addEventListener(
      'error',
      ({ target }) => {
        const url = target instanceof HTMLImageElement && target.getAttribute('src');
        if (url) this.brokenUrls.update((urls) => new Set(urls).add(url));
      },
      true,
    );
    const nextPage$ = inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd));
    merge(nextPage$, inject(ReadRetryService).tryAgain$).subscribe(() => {
      // Keeps the broken images that are still on the page, because the browser doesn't report them again.
      const visibleUrls = Array.from(document.images, (image) => image.getAttribute('src'));
      this.brokenUrls.update((urls) => new Set([...urls].filter((url) => visibleUrls.includes(url))));
    });
  }

  has(url: string): boolean {
    return this.brokenUrls().has(url);
  }
}
