import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/api-path';
import type { LoadStatus } from '@core/loading/load-status';
import { ToastService } from '@core/notifications/toast.service';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ContentPageComponent } from '@shared/content-page/content-page.component';
import { catchError, map, of, startWith, Subject, switchMap, type Observable } from 'rxjs';
import { HtmlApiService } from '../data/html-api.service';

interface HtmlView {
  status: LoadStatus;
  html?: string | null;
}

@Component({
  selector: 'pv-html',
  imports: [CompileHtmlDirective, ContentPageComponent],
  template: `
    <pv-content-page [status]="view().status" (retry)="retry$.next()">
      <div [pvCompileHtml]="view().html"></div>
    </pv-content-page>
  `,
  styles: 'div { flex: 1; }',
})
export class HtmlPageComponent {
  private readonly api = inject(HtmlApiService);
  private readonly toasts = inject(ToastService);

  protected readonly retry$ = new Subject<void>();
  protected readonly view = toSignal(
    inject(ActivatedRoute).paramMap.pipe(
      switchMap((params) =>
        this.retry$.pipe(
          startWith(null),
          map(() => params),
        ),
      ),
      switchMap((params) =>
        this.load(params.get(ROUTE_PARAMS.appName) ?? '', parseId(params.get(ROUTE_PARAMS.moduleId)) ?? NaN),
      ),
    ),
    { requireSync: true },
  );

  private load(appName: string, moduleId: number): Observable<HtmlView> {
    return this.api.getHtmlModule(appName, moduleId).pipe(
      map(({ html }): HtmlView => ({ status: 'loaded', html })),
      catchError((error: unknown) => {
        this.toasts.errorUnlessAnnounced(error);
        return of<HtmlView>({ status: 'failed' });
      }),
      startWith<HtmlView>({ status: 'loading' }),
    );
  }
}
