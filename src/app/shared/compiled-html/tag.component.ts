import { Component, computed, ElementRef, inject } from '@angular/core';
import { parseWholeId } from '@core/api/http/api-path';
import { injectAppName } from '@core/app/current-app-name';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { ROUTE_PATHS } from '@core/routing/route-paths';

/** A mention that links to the person's page. If the person's id is invalid, the mention is plain text. */
@Component({
  selector: 'pv-tag',
  template: `<a [attr.href]="link()" (click)="open($event)"><ng-content /></a>`,
  styles: 'a { color: inherit; text-decoration: none; } a[href]:hover { text-decoration: underline; }',
})
export class TagComponent {
  private readonly appName = injectAppName();
  private readonly urlUtility = inject(UrlUtilityService);
  private readonly personId = parseWholeId(
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.dataset['taggedId'],
  );

  protected readonly link = computed(() =>
    this.personId && this.appName() ? `/${this.appName()}/${ROUTE_PATHS.person}/${this.personId}` : undefined,
  );

  protected open(event: Event): void {
    const link = this.link();
    if (!link) return;
    event.preventDefault();
    event.stopPropagation();
    void this.urlUtility.open(link);
  }
}
