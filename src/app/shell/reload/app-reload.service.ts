import { Location } from '@angular/common';
import { inject, Service, type DestroyRef } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, RedirectCommand, Router } from '@angular/router';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { failedStarts } from '@core/device/scripts/reload-when-available';
import type { ReloadTarget } from '@core/routing/navigation-info';
import { isOutsideEvents, pathSegments } from '@core/routing/path-segments';
import { ROOT_ROUTE_PATHS } from '@core/routing/route-paths';
import { endsNavigation } from '@shell/routes/ends-navigation';
import { filter, firstValueFrom } from 'rxjs';

/** Prevents a reload loop if the server still delivers the old `index.html`. */
const MAX_FAILED_STARTS = 2;

/**
 * The router's number for a history entry. The router uses it to restore the right entry if a page's guard cancels a
 * navigation by the browser's Back button.
 */
export interface HistoryState {
  ɵrouterPageId?: number;
}

const isReloadUrl = (url: string) => pathSegments(url)[0] === ROOT_ROUTE_PATHS.appReload;

/**
 * Reloads the app at a URL, such as after a release that has removed the old scripts. First navigates away from the
 * current page, so that the page's guards can prevent the reload, and its drafts are saved.
 */
@Service()
export class AppReloadService {
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly pendingActions = inject(PendingActions);
  /** The default applies if the user opens the URL of `AppReloadComponent` directly. */
  private target: ReloadTarget = { url: '/' };

  constructor() {
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd && !isOutsideEvents(event.urlAfterRedirects)),
        takeUntilDestroyed(),
      )
      .subscribe(() => failedStarts.set(0));
  }

  canReload(url: string): boolean {
    // If the navigation to `AppReloadComponent` fails, that must not cause another reload.
    return !isReloadUrl(url) && failedStarts.count() < MAX_FAILED_STARTS;
  }

  /**
   * Returns a redirect to `AppReloadComponent`, which then reloads the app at `url`. Use this if the code of the page
   * at `url` can't be loaded without a reload.
   */
  createReloadCommand(url: string): RedirectCommand {
    const reloadPage = this.router.createUrlTree(['/', ROOT_ROUTE_PATHS.appReload]);
    this.target = { url, replaceUrl: this.router.currentNavigation()?.extras.replaceUrl };
    return new RedirectCommand(reloadPage, { skipLocationChange: true, info: this.target });
  }

  reload(url = this.router.url): void {
    // Does nothing if `AppReloadComponent` is already open, such as after a tap on a link to a page whose code can only
    // load after a reload.
    if (isReloadUrl(url)) return;
    const { redirectTo, navigationBehaviorOptions } = this.createReloadCommand(url);
    void this.router.navigateByUrl(redirectTo, navigationBehaviorOptions);
  }

  async completeReload(reloadPage: DestroyRef): Promise<void> {
    await firstValueFrom(this.pendingActions.settled$);
    // Waits for a pending navigation, such as to the login page because the server has logged the user out.
    if (this.router.currentNavigation()) await firstValueFrom(this.router.events.pipe(filter(endsNavigation)));
    // Cancels the reload if another page has opened, such as the login page, or a page to which the browser's Back
    // button led.
    if (reloadPage.destroyed) return;
    const { url, replaceUrl } = this.target;
    const count = failedStarts.count();
    const { ɵrouterPageId: entry = 0 } = (this.location.getState() ?? {}) as HistoryState;
    if (replaceUrl) this.location.replaceState(url, '', { ɵrouterPageId: entry });
    // Adds the URL to the browser's history, unless the browser is at this URL already, such as after the user has
    // pressed Back.
    else if (this.location.path(true) !== url) this.location.go(url, '', { ɵrouterPageId: entry + 1 });
    failedStarts.set(count + 1);
    location.reload();
  }
}
