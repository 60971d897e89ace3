import { inject, Injectable } from '@angular/core';
import { ActionHandlerService } from '@core/actions/action-handler.service';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { readLatest } from '@core/loading/read-latest';
import { doOn } from '@core/store/do-on';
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
      againAtTap: true,
      read: (_, appName) =>
        forkJoin({ columns: this.api.getColumns(appName), rows: this.api.getRows(appName) }).pipe(
          map(WidgetApiActions.fetchRowsAndColumnsSuccess),
        ),
      failure: WidgetApiActions.fetchRowsAndColumnsFailure,
    }),
  );

  readonly widgetClick$ = doOn([WidgetActions.widgetClick], ({ widget }) => {
    this.analytics.clickItem('widget', widget.uuid);
    void this.actionHandler.handleActions(widget.actions);
  });
}
