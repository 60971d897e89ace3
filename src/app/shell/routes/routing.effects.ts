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

/** Without the query and the fragment. */
const pathOf = (url: string) => url.split(/[?#]/, 1)[0];

type NavigationAction = (typeof NavigationActions)[keyof typeof NavigationActions];

const LASTING_MODALS: readonly string[] = Object.values(MODAL_IDS);

@Injectable()
export class RoutingEffects {
  private readonly actions$ = inject(Actions);
  private readonly appName = injectAppName();
  private readonly cards = inject(Store).selectSignal(notificationsFeature.selectEntities);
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
    if (moduleId === undefined) this.errorHandler.handleError(new Error('No module is open to move within.'));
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
   * The router does nothing for a link to the page on show, or only takes the query away, as that of the agenda's day.
   * But its user wants to see what is there now.
   */
  readonly readAgain$ = createEffect(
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
   * What a tapped card leads to is to be seen, too. A notification has yet to learn its page, which `goToPage` opens.
   */
  readonly closeDialogOnCard$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(NotificationsActions.notificationClicked),
        map(({ id }) => this.cards()[id]?.action?.type),
        filter((type) => !!type && type !== NotificationsActions.apiDrivenNotificationActioned.type),
        tap(() => this.dismissTopModal()),
      ),
    { dispatch: false },
  );

  /** A card, a deep link or a push message may lead to a page while a menu lies over it. */
  readonly closePopovers$ = createEffect(
    () =>
      userNavigations(this.router).pipe(
        // Back may only close a dialog over the menu.
        filter(() => this.router.currentNavigation()?.trigger === 'imperative'),
        tap(() => void topOverlay('ion-popover, ion-action-sheet')?.dismiss()),
      ),
    { dispatch: false },
  );

  /** Back, on a phone a gesture, closes what lies over the page, or has taken its place, before it leaves the page. */
  readonly backClosesOverlay$ = createEffect(
    () =>
      this.router.events.pipe(
        pairwise(),
        // Between two history entries with the same address, the router skips the move. Right after a Back that was
        // refused or has failed, that only means that it has put the address back.
        filter(
          ([before, event]) =>
            event instanceof NavigationStart ||
            (event instanceof NavigationSkipped &&
              !(before instanceof NavigationCancel || before instanceof NavigationError)),
        ),
        map(() => this.router.currentNavigation()),
        filter((navigation) => navigation?.trigger === 'popstate'),
        filter(() => this.closeOverlay() || this.history.goBackWithinPage()),
        // All others hear of the start before they hear of the end.
        tap((navigation) => queueMicrotask(() => navigation?.abort())),
      ),
    { dispatch: false },
  );

  private on(action: NavigationAction, move: (target: NavigationTarget) => void) {
    return createEffect(() => this.actions$.pipe(ofType(action), tap(move)), { dispatch: false });
  }

  private navigate(base: (string | number)[], { urlSegments, extras }: NavigationTarget): void {
    // The router splits only its first command at "/".
    const segments = urlSegments.flatMap((segment) => String(segment).split('/')).filter(Boolean);
    const commands = [...base, ...segments];
    // In capitals, the open event's name would open another event, without the login.
    if (String(commands[0]).toLowerCase() === this.appName().toLowerCase()) commands[0] = this.appName();
    // A direct link in a menu moves on by itself. The page that it opens comes from the menu all the same.
    const isFromMenu = extras?.info === 'by tap' && navigationInfoOf(this.router.currentNavigation()) === 'from menu';
    void this.router.navigate(['/', ...commands], isFromMenu ? { ...extras, info: 'from menu' } : extras);
  }

  /** A dialog that a tap beside it does not close stays, with whatever was typed there. */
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
