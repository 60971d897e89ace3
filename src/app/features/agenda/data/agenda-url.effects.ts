import { inject, Injectable } from '@angular/core';
import { NavigationCancel, NavigationEnd, Router } from '@angular/router';
import { FirstPageService } from '@core/loading/first-page.service';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { animationFrameScheduler, auditTime, combineLatest, filter, map, of, startWith, switchMap, tap } from 'rxjs';
import { writeAgendaQuery } from './agenda-query';
import { AgendaModuleSelectors } from './agenda.selectors';
import { noteTime } from './day-on-show';

const REWRITE_DELAY_MS = 50;

/** Keeps the address in step with the page, so that a reload or a shared link opens the same view. */
@Injectable()
export class AgendaUrlEffects {
  private readonly firstPage = inject(FirstPageService);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly query = this.store.selectSignal(AgendaModuleSelectors.selectQuery);

  // The address is also written after each navigation. The menu's link, for example, leads to this page without a
  // query.
  private readonly routerSettled$ = this.router.events.pipe(
    filter((event) => event instanceof NavigationEnd || event instanceof NavigationCancel),
    startWith(null),
  );

  readonly updateUrl$ = createEffect(
    () =>
      combineLatest([this.store.select(AgendaModuleSelectors.selectQuery), this.routerSettled$]).pipe(
        // Waits for two frames. The first shows the change that the user has made, and a navigation would delay it.
        auditTime(0, animationFrameScheduler),
        auditTime(0, animationFrameScheduler),
        auditTime(REWRITE_DELAY_MS),
        // The first time, the address waits until the page is drawn: nobody has chosen anything yet, and the sessions
        // come first.
        switchMap((_, index) => (index > 0 ? of(true) : this.firstPage.settled$)),
        // Reads the query only now. If the user has left the page meanwhile, there is none, and the new page keeps its
        // address.
        map(() => this.query()),
        filter(Boolean),
        tap((query) => rewriteQuery(this.router, writeAgendaQuery(query), noteTime())),
      ),
    { dispatch: false },
  );
}
