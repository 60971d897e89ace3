import { DefaultUrlSerializer, type UrlTree } from '@angular/router';

/**
 * Reads every address as one page, found or not. The router would let "(user:profile)" fill an outlet that the app does
 * not have, and would take an address with a stray "%" for the bare one.
 */
export class AddressSerializer extends DefaultUrlSerializer {
  override parse(url: string): UrlTree {
    const plain = url.replaceAll('(', '%28').replaceAll(')', '%29');
    try {
      return super.parse(plain);
    } catch (error) {
      if (error instanceof URIError) return super.parse(plain.replaceAll('%', '%25'));
      throw error;
    }
  }
}
