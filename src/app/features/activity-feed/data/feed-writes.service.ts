import { inject, Service } from '@angular/core';
import { AuthenticationSelectors } from '@core/authentication/authentication.selectors';
import { wasAnnounced } from '@core/http/announced-errors';
import { ToastService } from '@core/notifications/toast.service';
import { Store, type Action } from '@ngrx/store';
import { catchError, EMPTY, switchMap, distinctUntilChanged, type Observable, type OperatorFunction } from 'rxjs';

/** What all the feed's writes have in common. */
@Service()
export class FeedWritesService {
  private readonly store = inject(Store);
  private readonly toast = inject(ToastService);

  /** Runs an effect afresh for each person, so that what one left waiting is never sent or shown for the next. */
  asPerson(effect: (personId: number) => Observable<Action>): Observable<Action> {
    return this.store.select(AuthenticationSelectors.selectAuthenticatedPerson).pipe(
      distinctUntilChanged((before, after) => before?.id === after?.id),
      switchMap((person) => (person ? effect(person.id) : EMPTY)),
    );
  }

  /** Tells the user of a refusal, in the server's words where it gives any, and goes on with these actions. */
  onFailure<Result>(...actions: Action[]): OperatorFunction<Result, Result | Action> {
    return catchError((error: unknown) => {
      if (!wasAnnounced(error)) this.toast.errorFromHttp(error);
      return actions;
    });
  }
}
