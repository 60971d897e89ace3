import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AppCoreActions } from '@core/app/app-core.actions';
import type { Action } from '@ngrx/store';
import { distinctUntilChanged, filter, map, withLatestFrom, type Observable, type OperatorFunction } from 'rxjs';
import { NavigationHistoryFacadeService } from './navigation-history-facade.service';
import { NavigationHistoryActions } from './navigation-history.actions';

/** The app's own back history, within one event. It is independent of the browser's. */
@Service()
export class NavigationHistoryService {
  private readonly facade = inject(NavigationHistoryFacadeService);
  private readonly router = inject(Router);

  stamp(): void {
    this.facade.dispatch(NavigationHistoryActions.stamp());
  }

  /**
   * Drops the newest entry, so that the next page takes its place. A navigation with `replaceUrl`, or from a menu, does so
   * by itself.
   */
  forget(): void {
    this.facade.dispatch(NavigationHistoryActions.forget());
  }

  back(): void {
    if (!this.goBackWithinPage()) this.facade.dispatch(NavigationHistoryActions.back());
  }

  /** A page that shows one thing in place of another, such as a meeting in place of the list, takes the event `pvBack`. */
  goBackWithinPage(): boolean {
    return !document.dispatchEvent(new Event('pvBack', { cancelable: true }));
  }

  /** For what asks to leave the page: back, or home if there is no page before. A double tap leaves one page only. */
  backOrHome(): OperatorFunction<unknown, Action> {
    return (requests$) =>
      requests$.pipe(
        filter(() => !this.router.currentNavigation()),
        withLatestFrom(this.canGoBack()),
        map(([, canGoBack]) =>
          canGoBack ? NavigationHistoryActions.back() : AppCoreActions.navigateHome({ byTap: true }),
        ),
      );
  }

  canGoBack(): Observable<boolean> {
    return this.facade.getHistory().pipe(
      map((history) => history.length > 1),
      distinctUntilChanged(),
    );
  }
}
