import { ErrorHandler, inject, Injectable } from '@angular/core';
import {
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationSkipped,
  NavigationStart,
  Router,
} from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { injectAppName } from '@core/app/current-app-name';
import { NavigationHistoryService } from '@core/navigation/history/navigation-history.service';
import { MODAL_IDS } from '@core/overlays/dialogs/modal-ids';
import { topOverlay } from '@core/overlays/dialogs/top-overlay';
import { NotificationsActions } from '@core/overlays/notifications/notifications.actions';
import { notificationsFeature } from '@core/overlays/notifications/notifications.reducer';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { NavigationActions, type NavigationTarget } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { RouterSelectors } from '@core/routing/router.selectors';
import { userNavigations } from '@core/routing/user-navigations';
import type { IonMenu } from '@ionic/core/components/ion-menu.js';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, pairwise, tap } from 'rxjs';

const pathOf = (url: string) => url.split(/[?#]/, 1)[0];

type NavigationAction = (typeof NavigationActions)[keyof typeof NavigationActions];

const LASTING_MODALS: readonly string[] = Object.values(MODAL_IDS);

@Injectable()
export class RoutingEffects {
  private readonly actions$ = inject(Actions);
  private readonly appName = injectAppName();
  private readonly notificationCards = inject(Store).selectSignal(notificationsFeature.selectEntities);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly history = inject(NavigationHistoryService);
  private readonly moduleId = inject(Store).selectSignal(RouterSelectors.selectCurrentModuleId);
  private readonly readRetry = inject(ReadRetryService);
  private readonly router = inject(Router);

  readonly goToAppModule$ = this.on(NavigationActions.goToAppModule, (target) =>
    this.navigate([this.appName(), ROUTE_PATHS.module], target),
  );

  readonly goToAppModulePage$ = this.on(NavigationActions.goToAppModulePage, (target) => {
    const moduleId = this.moduleId();
    if (moduleId === undefined) this.errorHandler.handleError(new Error('The page needs an open module.'));
    else this.navigate([this.appName(), ROUTE_PATHS.module, moduleId], target);
  });

  readonly goToAppPage$ = this.on(NavigationActions.goToAppPage, (target) => this.navigate([this.appName()], target));

  readonly goToAppUserPage$ = this.on(NavigationActions.goToAppUserPage, (target) =>
    this.navigate([this.appName(), ROUTE_PATHS.user], target),
  );

  readonly goToPage$ = this.on(NavigationActions.goToPage, (target) => {
    this.navigate([], target);
    this.dismissTopModal();
  });

  /**
   * Reloads the data of the visible page if the user taps a link to the same page. The router itself wouldn't reload
   * it: the router ignores such a link, or only removes the query from the URL.
   */
  readonly reloadPage$ = createEffect(
    () =>
      this.router.events.pipe(
        filter((event) => event instanceof NavigationEnd || event instanceof NavigationSkipped),
        map((event) => pathOf(event instanceof NavigationEnd ? event.urlAfterRedirects : event.url)),
        pairwise(),
        filter(([before, path]) => path === before),
        map(() => navigationInfoOf(this.router.currentNavigation())),
        filter((info) => info === 'by tap' || info === 'from menu'),
        tap(() => this.readRetry.tryAgain('page')),
      ),
    { dispatch: false },
  );

  /**
   * Closes an open dialog if the user taps a notification card, because the dialog would cover the page that the card
   * opens. If the page's URL must be fetched first, `goToPage` closes the dialog later.
   */
  readonly closeDialogOnCard$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NotificationsActions.notificationClicked),
        map(({ id }) => this.notificationCards()[id]?.action?.type),
        filter((type) => !!type && type !== NotificationsActions.apiDrivenNotificationActioned.type),
        tap(() => this.dismissTopModal()),
      ),
    { dispatch: false },
  );

  /** Closes an open popover menu if a notification card, a deep link or a push message opens a page. */
  readonly closePopovers$ = createEffect(
    () =>
      userNavigations(this.router).pipe(
        // Excludes the browser's Back button: if a dialog is open above the menu, Back should close only the dialog.
        filter(() => this.router.currentNavigation()?.trigger === 'imperative'),
        tap(() => void topOverlay('ion-popover, ion-action-sheet')?.dismiss()),
      ),
    { dispatch: false },
  );

  /**
   * Makes the browser's Back button, and the Back gesture on phones, first close an overlay or a menu, or go back
   * within the page. Back leaves the page only if there is nothing to close.
   */
  readonly closeOverlayOnBack$ = createEffect(
    () =>
      this.router.events.pipe(
        pairwise(),
        // Also handles skipped navigations, because the router skips a Back between two history entries with the same
        // URL. But a skipped navigation after a cancelled or failed one doesn't mean that the user has pressed Back:
        // the router has only restored the URL.
        filter(
          ([before, event]) =>
            event instanceof NavigationStart ||
            (event instanceof NavigationSkipped &&
              !(before instanceof NavigationCancel || before instanceof NavigationError)),
        ),
        map(() => this.router.currentNavigation()),
        filter((navigation) => navigation?.trigger === 'popstate'),
        filter(() => this.closeOverlay() || this.history.goBackWithinPage()),
        // Aborts in a microtask, so that all subscribers get the navigation's start before its end.
        tap((navigation) => queueMicrotask(() => navigation?.abort())),
      ),
    { dispatch: false },
  );

  private on(action: NavigationAction, move: (target: NavigationTarget) => void) {
    return createEffect(() => this.actions$.pipe(ofType(action), tap(move)), { dispatch: false });
  }

  private navigate(base: (string | number)[], { urlSegments, extras }: NavigationTarget): void {
    // Splits each segment at "/", because the router itself splits only its first command.
    const segments = urlSegments.flatMap((segment) => String(segment).split('/')).filter(Boolean);
    const commands = [...base, ...segments];
    // Uses the capitalisation of the open event's name. Otherwise, the router would open the URL as a different event,
    // in which the user isn't logged in.
    if (String(commands[0]).toLowerCase() === this.appName().toLowerCase()) commands[0] = this.appName();
    // If a menu entry is a direct link, a second navigation opens the link's target. This navigation must also count as
    // coming from the menu.
    const isFromMenu = extras?.info === 'by tap' && navigationInfoOf(this.router.currentNavigation()) === 'from menu';
    void this.router.navigate(['/', ...commands], isFromMenu ? { ...extras, info: 'from menu' } : extras);
  }

  /**
   * Closes the top overlay, or else an open menu. Keeps a dialog that ignores taps on its backdrop, because it may
   * contain input. Returns whether there was an overlay or a menu.
   */
  private closeOverlay(): boolean {
    const overlay = topOverlay();
    const menu = document.querySelector<IonMenu>('ion-menu.show-menu');
    if (overlay?.backdropDismiss) void overlay.dismiss();
    else if (!overlay) void menu?.close();
    return !!overlay || !!menu;
  }

  private dismissTopModal(): void {
    const modal = topOverlay('ion-modal');
    if (modal && !LASTING_MODALS.includes(modal.id)) void modal.dismiss();
  }
}
