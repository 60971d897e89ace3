import { inject, Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { Actions, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { filter, map, Observable, take } from 'rxjs';
import { ActivityFeedApiActions, type Submission } from './activity-feed.actions';
import { activityFeedFeature } from './activity-feed.feature';

const { submitPostSuccess, submitPostFailure, editPostSuccess, editPostFailure } = ActivityFeedApiActions;

@Service()
export class ActivityFeedFacadeService extends StoreFacade {
  private readonly actions$ = inject(Actions);

  getListView() {
    return this.store.select(activityFeedFeature.selectListView);
  }

  getPostPageView() {
    return this.store.select(activityFeedFeature.selectPostPageView);
  }

  getPendingWrites() {
    return this.store.select(activityFeedFeature.selectPendingWrites);
  }

  /**
   * Sends a new or edited post, and emits whether the server has stored it. Unsubscribing doesn't cancel the request.
   */
  submit(action: (submission: Submission) => Action): Observable<boolean> {
    return new Observable((subscriber) => {
      // Equal posts get the same id, so a second submission, for example from a reopened dialog, joins the pending
      // request.
      const submissionId = JSON.stringify(action({ submissionId: '' }));
      this.actions$
        .pipe(
          ofType(submitPostSuccess, submitPostFailure, editPostSuccess, editPostFailure),
          filter((outcome) => outcome.submissionId === submissionId),
          map(({ type }) => type === submitPostSuccess.type || type === editPostSuccess.type),
          take(1),
        )
        .subscribe(subscriber);
      this.dispatch(action({ submissionId }));
    });
  }
}
