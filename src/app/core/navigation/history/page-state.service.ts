import { DestroyRef, inject, Service } from '@angular/core';
import { GuardsCheckEnd, Router } from '@angular/router';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { isQueryRewrite } from '@core/routing/rewrite-query';

type PageState = Partial<Record<string, unknown>>;

export interface RowPosition {
  id: string | undefined;
  index: number;
  /** The distance from the top edge of the scroll container. */
  top: number;
}

/**
 * Keeps the state in which a page was left, such as the top row, the search text and the tab. The Back and Forward
 * buttons restore this state. A page that is opened from a menu or by a link starts without it.
 */
@Service()
export class PageStateService {
  private readonly router = inject(Router);
  /** A later visit to the same URL replaces the earlier state. */
  private readonly statesByUrl = new Map<string, PageState>();
  private readonly readers = new Map<string, () => unknown>();
  private restoredState: PageState = {};
  /** Set after a logout. The visible page may then still hold the last user's state, which must not be kept. */
  private hasLoginEnded = false;

  constructor() {
    inject(AuthenticationFacadeService).loginEnded$.subscribe(() => {
      this.statesByUrl.clear();
      this.hasLoginEnded = true;
    });
    this.router.events.subscribe((event) => {
      const navigation = this.router.currentNavigation();
      if (!navigation || isQueryRewrite(navigation) || !(event instanceof GuardsCheckEnd && event.shouldActivate))
        return;
      // The old page is still open here, so its state can be read.
      const state = Object.fromEntries([...this.readers].map(([name, read]) => [name, read()]));
      if (!this.hasLoginEnded) this.statesByUrl.set(this.router.url, state);
      this.hasLoginEnded = false;
      const isReturn = navigation.trigger === 'popstate' || navigationInfoOf(navigation) === 'back';
      this.restoredState = (isReturn && this.statesByUrl.get(event.urlAfterRedirects)) || {};
    });
  }

  keep(name: string, read: () => unknown): () => void {
    this.readers.set(name, read);
    return () => this.readers.get(name) === read && this.readers.delete(name);
  }

  recall(name: string): unknown {
    return this.restoredState[name];
  }

  /**
   * The rows that were visible when the user left the list, or an empty array if the list was scrolled to its top.
   * `undefined` unless the user has returned to the list with the Back or Forward button.
   */
  restoredRows(): RowPosition[] | undefined {
    return this.restoredState['rows'] as RowPosition[] | undefined;
  }

  /** Call when the state has been restored, or the user has scrolled, tapped or typed. Other pages keep their state. */
  forget(): void {
    this.restoredState = {};
  }
}

/**
 * Calls `read` when the user leaves the page, and keeps the value, which must be plain data. The returned function
 * returns this value if the user comes back with the Back or Forward button.
 */
export function keepPageState<Value>(name: string, read: () => Value): () => Value | undefined {
  const pageState = inject(PageStateService);
  inject(DestroyRef).onDestroy(pageState.keep(name, read));
  return () => pageState.recall(name) as Value | undefined;
}
