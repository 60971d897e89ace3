import { Directive, inject, input } from '@angular/core';
import { UrlUtilityService } from '@core/content/links/url-utility.service';

/** A click opens the address as the app opens any link. */
@Directive({ selector: '[pvExternalHref]', host: { '(click)': 'open()' } })
export class ExternalHrefDirective {
  private readonly urlUtilityService = inject(UrlUtilityService);

  readonly pvExternalHref = input.required<string>();

  protected open(): void {
    void this.urlUtilityService.open(this.pvExternalHref());
  }
}
