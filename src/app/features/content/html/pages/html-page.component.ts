import { Component, inject, ViewEncapsulation } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/api-path';
import { readResource } from '@core/loading/read-resource';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ContentPageComponent } from '@shared/content-page/content-page.component';
import { HtmlApiService } from '../data/html-api.service';

@Component({
  selector: 'pv-html',
  imports: [CompileHtmlDirective, ContentPageComponent],
  template: `
    <pv-content-page [status]="module.status()">
      <div class="pv-html__content" author="organiser" [pvCompileHtml]="module.value()?.html ?? null"></div>
    </pv-content-page>
  `,
  styleUrl: './html-page.component.scss',
  // The style sheet has to reach the organiser's markup.
  encapsulation: ViewEncapsulation.None,
})
export class HtmlPageComponent {
  private readonly api = inject(HtmlApiService);
  private readonly params = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });

  protected readonly module = readResource({
    params: this.params,
    read: (params) =>
      this.api.getHtmlModule(params.get(ROUTE_PARAMS.appName) ?? '', parseId(params.get(ROUTE_PARAMS.moduleId)) ?? NaN),
  });
}
