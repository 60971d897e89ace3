import { DestroyRef, inject, Service } from '@angular/core';
import { GuardsCheckEnd, Router } from '@angular/router';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { navigationInfoOf } from '@core/routing/navigation-info';
import { isQueryRewrite } from '@core/routing/rewrite-query';

type PageState = Partial<Record<string, unknown>>;

export interface RowPosition {
  id: string | undefined;
  index: number;
  /** Below the upper edge of what scrolls. */
  top: number;
}

/**
 * Remembers how a page was left: the row on top, the text of its search, its tab. Back and Forward return to that,
 * while whoever comes by the menu or a link starts afresh.
 */
@Service()
export class PageStateService {
  private readonly router = inject(Router);
  /** By address. Of two visits to one page, the later counts. */
  private readonly statesByUrl = new Map<string, PageState>();
  private readonly readers = new Map<string, () => unknown>();
  private restoredState: PageState = {};
  /** What the page on show holds may still be the last user's. */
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
      // The old page is still on show.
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
   * The rows that were on show; none of a list that stood at its top. Nothing unless the user has come back to a list.
   */
  restoredRows(): RowPosition[] | undefined {
    return this.restoredState['rows'] as RowPosition[] | undefined;
  }

  /** The user has moved on, within the page. */
  forget(): void {
    this.restoredState = {};
  }
}

/**
 * Notes what `read` gives when the page is left, and returns a way to ask for it after Back or Forward. It has to be a
 * plain value.
 */
export function keepPageState<Value>(name: string, read: () => Value): () => Value | undefined {
  const pageState = inject(PageStateService);
  inject(DestroyRef).onDestroy(pageState.keep(name, read));
  return () => pageState.recall(name) as Value | undefined;
}
