import { Directive, inject, input } from '@angular/core';
import { UrlUtilityService } from '@core/content/links/url-utility.service';

/** Opens a URL on click, through `UrlUtilityService` like all links in the app. */
@Directive({ selector: '[pvExternalHref]', host: { '(click)': 'open()' } })
export class ExternalHrefDirective {
  private readonly urlUtilityService = inject(UrlUtilityService);

  readonly pvExternalHref = input.required<string>();

  protected open(): void {
    void this.urlUtilityService.open(this.pvExternalHref());
  }
}
