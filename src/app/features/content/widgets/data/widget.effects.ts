import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { ActionHandlerService } from '@core/navigation/organiser-actions/action-handler.service';
import { AnalyticsService } from '@core/tracking/analytics/analytics.service';
import { createSideEffect } from '@core/util/store/create-side-effect';
import { createEffect } from '@ngrx/effects';
import { forkJoin, map } from 'rxjs';
import { WidgetApiService } from './widget-api.service';
import { WidgetActions, WidgetApiActions } from './widget.actions';

@Injectable()
export class WidgetEffects {
  private readonly actionHandler = inject(ActionHandlerService);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(WidgetApiService);

  readonly enterPage$ = createEffect(() =>
    readLatest({
      on: [WidgetActions.enterPage],
      until: [WidgetActions.leavePage],
      reloadOnSameUrl: true,
      read: (_, appName) =>
        forkJoin({ columns: this.api.getColumns(appName), rows: this.api.getRows(appName) }).pipe(
          map(WidgetApiActions.fetchRowsAndColumnsSuccess),
        ),
      failure: WidgetApiActions.fetchRowsAndColumnsFailure,
    }),
  );

  readonly widgetClick$ = createSideEffect([WidgetActions.widgetClick], ({ widget }) => {
    this.analytics.clickItem('widget', widget.uuid);
    void this.actionHandler.handleActions(widget.actions);
  });
}
