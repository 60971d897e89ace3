import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { AppCoreActions } from '@core/app/app-core.actions';
import type { Action } from '@ngrx/store';
import { distinctUntilChanged, filter, map, withLatestFrom, type Observable, type OperatorFunction } from 'rxjs';
import { NavigationHistoryFacadeService } from './navigation-history-facade.service';
import { NavigationHistoryActions } from './navigation-history.actions';

/** The app's own back history, within one event. It is independent of the browser's history. */
@Service()
export class NavigationHistoryService {
  private readonly facade = inject(NavigationHistoryFacadeService);
  private readonly router = inject(Router);

  stamp(): void {
    this.facade.dispatch(NavigationHistoryActions.stamp());
  }

  /**
   * Removes the newest entry, so that the next page replaces it. Not needed for a navigation with `replaceUrl` or from
   * a menu.
   */
  forget(): void {
    this.facade.dispatch(NavigationHistoryActions.forget());
  }

  back(): void {
    if (!this.goBackWithinPage()) this.facade.dispatch(NavigationHistoryActions.back());
  }

  /**
   * Lets the page handle the app's Back button itself, and returns whether it has. To do so, a page cancels the DOM
   * event `pvBack`. For example, My Meetings then closes the open meeting.
   */
  goBackWithinPage(): boolean {
    return !document.dispatchEvent(new Event('pvBack', { cancelable: true }));
  }

  /**
   * Maps each value to an action: back, or home if there is no previous page. Skips values during a navigation, so that
   * a double tap goes back only once.
   */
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
