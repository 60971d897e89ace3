import { inject, Injectable } from '@angular/core';
import { MODAL_IDS } from '@core/overlays/dialogs/modal-ids';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { exhaustMap, filter, map, of, takeUntil, tap, type Observable } from 'rxjs';
import { offersFilter } from './agenda-filter';
import { AgendaModuleActions, AgendaModuleApiActions } from './agenda.actions';
import type { AgendaFilter } from './agenda.model';
import { AgendaModuleSelectors } from './agenda.selectors';

@Injectable()
export class AgendaFilterEffects {
  private readonly actions$ = inject(Actions);
  private readonly overlays = inject(OverlayService);
  private readonly toast = inject(ToastService);
  private readonly state = inject(Store).selectSignal(AgendaModuleSelectors.selectState);
  private readonly filterApplied = inject(Store).selectSignal(AgendaModuleSelectors.selectFilterApplied);

  /**
   * Opens the filter dialog. If a URL with `tracksOpen=true` requests it before the module is loaded, first waits for
   * the module, because the dialog offers the module's tracks and locations.
   */
  readonly openFilter$ = createEffect(() =>
    this.actions$.pipe(
      ofType(AgendaModuleActions.openFilter, AgendaModuleApiActions.fetchModuleDataSuccess),
      filter(() => this.state().filterOpen && this.state().status === 'loaded'),
      exhaustMap(() =>
        this.showDialog().pipe(
          takeUntil(this.actions$.pipe(ofType(AgendaModuleActions.enterPage, AgendaModuleActions.leavePage))),
        ),
      ),
      map((filter) => AgendaModuleActions.saveFilter({ filter })),
    ),
  );

  readonly filterAppliedToast$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(AgendaModuleActions.saveFilter),
        filter(() => this.filterApplied()),
        tap(() => this.toast.success('AGENDA_FILTER_APPLIED_TOAST')),
      ),
    { dispatch: false },
  );

  readonly filterClearedToast$ = createSideEffect([AgendaModuleActions.clearFilter], () =>
    this.toast.success('AGENDA_FILTER_CLEARED_TOAST'),
  );

  private showDialog(): Observable<AgendaFilter | undefined> {
    const { module, filter: currentFilter } = this.state();
    if (!module || !offersFilter(module)) return of(undefined);
    return this.overlays.openModal({
      id: MODAL_IDS.FiltersDialog,
      component: () => import('../ui/filter/filter.component').then((file) => file.FilterComponent),
      inputs: { currentFilter, options: module.filter_options },
      label: 'AGENDA_NAV_FILTER',
    });
  }
}
