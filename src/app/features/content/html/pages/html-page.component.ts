import { Component, effect, ElementRef, inject, viewChild, ViewEncapsulation } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/api-path';
import { readResource } from '@core/loading/read-resource';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ContentPageComponent } from '@shared/content-page/content-page.component';
import { observeSize } from '@shared/directives/observe-size';
import { HtmlApiService } from '../data/html-api.service';
import { markGrounds } from './mark-grounds';

@Component({
  selector: 'pv-html',
  imports: [CompileHtmlDirective, ContentPageComponent],
  template: `
    <pv-content-page [status]="module.status()">
      <div #content class="pv-html__content" author="organiser" [pvCompileHtml]="module.value()?.html ?? null"></div>
    </pv-content-page>
  `,
  styleUrl: './html-page.component.scss',
  // For the organiser's markup.
  encapsulation: ViewEncapsulation.None,
})
export class HtmlPageComponent {
  private readonly api = inject(HtmlApiService);
  private readonly content = viewChild<ElementRef<HTMLElement>>('content');
  private readonly params = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });

  protected readonly module = readResource({
    params: this.params,
    read: (params) =>
      this.api.getHtmlModule(params.get(ROUTE_PARAMS.appName) ?? '', parseId(params.get(ROUTE_PARAMS.moduleId)) ?? NaN),
  });

  constructor() {
    effect((onCleanup) => {
      const content = this.content()?.nativeElement;
      if (!content) return;
      const mark = () => markGrounds(content);
      const size = observeSize(content).subscribe(mark);
      onCleanup(() => size.unsubscribe());
      // Of a style sheet, which need not change the size.
      content.addEventListener('load', mark, { capture: true });
    });
  }
}
