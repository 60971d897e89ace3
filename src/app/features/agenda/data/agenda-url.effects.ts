import { inject, Injectable } from '@angular/core';
import { NavigationCancel, NavigationEnd, Router } from '@angular/router';
import { FirstPageService } from '@core/loading/first-page.service';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { createEffect } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { animationFrameScheduler, auditTime, combineLatest, filter, map, of, startWith, switchMap, tap } from 'rxjs';
import { writeAgendaQuery } from './agenda-query';
import { AgendaModuleSelectors } from './agenda.selectors';

const REWRITE_DELAY_MS = 50;

/** Keeps the address in step with the page, so that a reload or a shared link opens the same view. */
@Injectable()
export class AgendaUrlEffects {
  private readonly firstPage = inject(FirstPageService);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly query = this.store.selectSignal(AgendaModuleSelectors.selectQuery);

  // A navigation can also end on this page without the query, as the menu's link to it does.
  private readonly routerSettled$ = this.router.events.pipe(
    filter((event) => event instanceof NavigationEnd || event instanceof NavigationCancel),
    startWith(null),
  );

  readonly updateUrl$ = createEffect(
    () =>
      combineLatest([this.store.select(AgendaModuleSelectors.selectQuery), this.routerSettled$]).pipe(
        // A navigation would hold up the frame that shows the change, so this waits for the one after it.
        auditTime(0, animationFrameScheduler),
        auditTime(0, animationFrameScheduler),
        auditTime(REWRITE_DELAY_MS),
        // At the start nobody has chosen anything yet, and the first sessions come before the address.
        switchMap((_, index) => (index > 0 ? of(true) : this.firstPage.settled$)),
        // By now the user may have gone on to another page, whose address this is not.
        map(() => this.query()),
        filter(Boolean),
        tap((query) => rewriteQuery(this.router, writeAgendaQuery(query))),
      ),
    { dispatch: false },
  );
}
