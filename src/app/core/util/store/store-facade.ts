import { inject } from '@angular/core';
import { Store, type Action } from '@ngrx/store';

/** The base class of all facades. A facade has no state. It provides selectors as observables, and `dispatch`. */
export abstract class StoreFacade {
  protected readonly store = inject(Store);

  dispatch(action: Action): void {
    this.store.dispatch(action);
  }
}
