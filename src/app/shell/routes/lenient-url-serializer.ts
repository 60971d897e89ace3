import { DefaultUrlSerializer, type UrlTree } from '@angular/router';

/**
 * Reads every address as one page, found or not. The router would let "(user:profile)" fill an outlet that the app does
 * not have, and would leave the event at a stray "%" or ";".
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
