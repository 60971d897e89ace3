import { inject } from '@angular/core';
import { Store, type Action } from '@ngrx/store';

/** What every facade shares. A facade holds no state: it offers selectors as streams, and `dispatch`. */
export abstract class StoreFacade {
  protected readonly store = inject(Store);

  dispatch(action: Action): void {
    this.store.dispatch(action);
  }
}
