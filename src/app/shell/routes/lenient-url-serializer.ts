import { DefaultUrlSerializer, type UrlTree } from '@angular/router';

/**
 * Parses every URL as that of a single page, even if the page doesn't exist. By default, "(user:profile)" would address
 * a missing router outlet, and a stray "%" or ";" would make the router open "/", outside the event.
 */
export class LenientUrlSerializer extends DefaultUrlSerializer {
  override parse(url: string): UrlTree {
    const plain = url.replaceAll('(', '%28').replaceAll(')', '%29');
    try {
      return super.parse(plain);
    } catch {
      return super.parse(plain.replaceAll(/[%;]/g, encodeURIComponent));
    }
  }
}
