import { Component, inject, ViewEncapsulation } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router, type ParamMap } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { hasStatus } from '@core/api/http/http-status';
import { markErrorShown } from '@core/api/http/shown-errors';
import { LiveReader } from '@core/data/loading/live-reader.service';
import type { LoadStatus } from '@core/data/loading/load-status';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PARAMS, ROUTE_PATHS } from '@core/routing/route-paths';
import { Store } from '@ngrx/store';
import { CompileHtmlDirective } from '@shared/compiled-html/compile-html.directive';
import { ContentPageComponent } from '@shared/page/content-page.component';
import { EMPTY, map, NEVER, startWith, switchMap, tap, type Observable } from 'rxjs';
import { HtmlApiService } from '../data/html-api.service';

interface HtmlPage {
  status: LoadStatus;
  html?: string | null;
}

const LOADING: HtmlPage = { status: 'loading' };

@Component({
  selector: 'pv-html',
  imports: [CompileHtmlDirective, ContentPageComponent],
  template: `
    <pv-content-page [status]="module().status">
      <div class="pv-html__content" author="organiser" [pvCompileHtml]="module().html ?? null"></div>
    </pv-content-page>
  `,
  styleUrl: './html-page.component.scss',
  // Without encapsulation, the style sheet also applies to the organiser's markup.
  encapsulation: ViewEncapsulation.None,
})
export class HtmlPageComponent {
  private readonly api = inject(HtmlApiService);
  private readonly reader = inject(LiveReader);
  private readonly router = inject(Router);
  private readonly store = inject(Store);

  /** The page's content. Reloaded when the device wakes, because an event's home page often has the day's news. */
  protected readonly module = toSignal(
    inject(ActivatedRoute).paramMap.pipe(
      switchMap((params) =>
        this.reader
          .watchRecord<never, HtmlPage>({
            changes$: NEVER,
            read: () => this.read(params),
            reload: (_, isJustRead) => (isJustRead ? EMPTY : this.read(params)),
            failure: (error) => (hasStatus(error, 404) ? LOADING : { status: 'failed' }),
          })
          .pipe(startWith(LOADING)),
      ),
    ),
    { requireSync: true },
  );

  private read(params: ParamMap): Observable<HtmlPage> {
    const moduleId = parseId(params.get(ROUTE_PARAMS.moduleId)) ?? NaN;
    return this.api.getHtmlModule(params.get(ROUTE_PARAMS.appName) ?? '', moduleId).pipe(
      map(({ html }): HtmlPage => ({ status: 'loaded', html })),
      tap({ error: (error: unknown) => hasStatus(error, 404) && this.goToNotFoundPage(error) }),
    );
  }

  /**
   * Opens the not-found page, which links to the current home page. Users may have bookmarked an earlier home page that
   * no longer exists.
   */
  private goToNotFoundPage(error: object): void {
    markErrorShown(error);
    // Doesn't interrupt a navigation to another page.
    const navigation = this.router.currentNavigation();
    if (navigation && navigation.finalUrl?.toString() !== this.router.url) return;
    const extras = { replaceUrl: true };
    this.store.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.error404], extras }));
  }
}
