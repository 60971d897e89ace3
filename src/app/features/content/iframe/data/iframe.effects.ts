import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { createEffect } from '@ngrx/effects';
import { map } from 'rxjs';
import { IframeApiService } from './iframe-api.service';
import { IframeActions, IframeApiActions } from './iframe.actions';

@Injectable()
export class IframeEffects {
  private readonly api = inject(IframeApiService);

  readonly iframePageData$ = createEffect(() =>
    readLatest({
      on: [IframeActions.enterPage],
      until: [IframeActions.leavePage],
      read: (_, appName) =>
        this.api.getModules(appName).pipe(map((modules) => IframeApiActions.getIframeModulesSuccess({ modules }))),
      failure: IframeApiActions.getIframeModulesFailure,
    }),
  );
}
