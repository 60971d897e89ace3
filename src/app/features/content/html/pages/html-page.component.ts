import { Component, computed, inject, ViewEncapsulation } from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/api-path';
import type { LoadStatus } from '@core/loading/load-status';
import { rereadOnFailure } from '@core/loading/reread-on-failure';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ContentPageComponent } from '@shared/content-page/content-page.component';
import { HtmlApiService } from '../data/html-api.service';

@Component({
  selector: 'pv-html',
  imports: [CompileHtmlDirective, ContentPageComponent],
  template: `
    <pv-content-page [status]="status()">
      <div
        class="pv-html__content"
        author="organiser"
        [pvCompileHtml]="module.hasValue() ? module.value().html : null"
      ></div>
    </pv-content-page>
  `,
  styleUrl: './html-page.component.scss',
  // For the organiser's markup.
  encapsulation: ViewEncapsulation.None,
})
export class HtmlPageComponent {
  private readonly api = inject(HtmlApiService);
  private readonly params = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });

  protected readonly module = rxResource({
    params: this.params,
    stream: ({ params }) =>
      this.api.getHtmlModule(params.get(ROUTE_PARAMS.appName) ?? '', parseId(params.get(ROUTE_PARAMS.moduleId)) ?? NaN),
  });
  protected readonly status = computed((): LoadStatus => {
    if (this.module.isLoading()) return 'loading';
    return this.module.hasValue() ? 'loaded' : 'failed';
  });

  constructor() {
    rereadOnFailure(this.module);
  }
}
