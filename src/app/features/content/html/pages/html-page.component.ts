import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { parseId } from '@core/api/api-path';
import type { LoadStatus } from '@core/loading/load-status';
import { ToastService } from '@core/notifications/toast.service';
import { ROUTE_PARAMS } from '@core/routing/route-paths';
import { IonContent } from '@ionic/angular/ion-content';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { LoadStateComponent } from '@shared/load-state/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { RefresherComponent } from '@shared/refresher/refresher.component';
import { catchError, map, of, startWith, Subject, switchMap, type Observable } from 'rxjs';
import { HtmlApiService } from '../data/html-api.service';

interface HtmlView {
  status: LoadStatus;
  html?: string | null;
}

@Component({
  selector: 'pv-html',
  imports: [CompileHtmlDirective, IonContent, LoadStateComponent, PageComponent, RefresherComponent],
  template: `
    <pv-page>
      <ion-content>
        @if (view().status === 'failed') {
          <pv-refresher [refreshing]="false" (doRefresh)="retry$.next()" />
        }
        <pv-load-state [status]="view().status">
          <div [pvCompileHtml]="view().html"></div>
        </pv-load-state>
      </ion-content>
    </pv-page>
  `,
  styles: `
    pv-load-state {
      min-block-size: 100%;
    }

    div {
      flex: 1;
    }
  `,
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
