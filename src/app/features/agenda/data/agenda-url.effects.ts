import { inject, Injectable } from '@angular/core';
import { NavigationCancel, NavigationEnd, Router } from '@angular/router';
import { FirstRenderService } from '@core/routing/first-render.service';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { animationFrameScheduler, auditTime, combineLatest, filter, map, of, startWith, switchMap, tap } from 'rxjs';
import { writeAgendaQuery } from './agenda-query';
import { AgendaModuleSelectors } from './agenda.selectors';
import { createShownAtState } from './visible-day';

const REWRITE_DELAY_MS = 50;

/** Keeps the page's state in its URL, so that a reload or a shared link opens the same view. */
@Injectable()
export class AgendaUrlEffects {
  private readonly firstRender = inject(FirstRenderService);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly query = this.store.selectSignal(AgendaModuleSelectors.selectQuery);

  // Rewrites the URL after each navigation too, because some links to this page have no query, such as the link in the
  // menu.
  private readonly routerSettled$ = this.router.events.pipe(
    filter((event) => event instanceof NavigationEnd || event instanceof NavigationCancel),
    startWith(null),
  );

  readonly updateUrl$ = createEffect(
    () =>
      combineLatest([this.store.select(AgendaModuleSelectors.selectQuery), this.routerSettled$]).pipe(
        // Waits for two animation frames. A navigation in the first one would delay rendering the user's change.
        auditTime(0, animationFrameScheduler),
        auditTime(0, animationFrameScheduler),
        auditTime(REWRITE_DELAY_MS),
        // The first time, waits until the page is rendered, because rendering the sessions is more urgent than
        // rewriting the URL.
        switchMap((_, index) => (index > 0 ? of(true) : this.firstRender.settled$)),
        // Reads the query only after the delays, during which the user may have left the page. The query is then
        // `undefined`, and the new page's URL isn't rewritten.
        map(() => this.query()),
        filter(Boolean),
        tap((query) => rewriteQuery(this.router, writeAgendaQuery(query), createShownAtState())),
      ),
    { dispatch: false },
  );
}
