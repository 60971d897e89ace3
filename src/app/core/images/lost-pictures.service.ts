import { Service, signal } from '@angular/core';

/** Remembers which pictures have failed to load. Once the device is back online, they are asked for again. */
@Service()
export class LostPicturesService {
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
    window.addEventListener('online', () => this.lost.set(new Set()));
  }

  has(url: string): boolean {
    return this.lost().has(url);
  }
}
