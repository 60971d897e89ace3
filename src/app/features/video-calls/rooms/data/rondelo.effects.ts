import { inject, Injectable } from '@angular/core';
import { readLatest } from '@core/data/loading/read-latest';
import { createEffect } from '@ngrx/effects';
import { map } from 'rxjs';
import { RondeloApiService } from './rondelo-api.service';
import { RondeloActions } from './rondelo.actions';

@Injectable()
export class RondeloEffects {
  private readonly api = inject(RondeloApiService);

  readonly fetchRondeloRooms$ = createEffect(() =>
    readLatest({
      on: [RondeloActions.getRooms],
      until: [RondeloActions.leavePage],
      reloadOnSameUrl: true,
      read: ({ moduleId }, app) =>
        this.api.getRooms(app, moduleId).pipe(map((rooms) => RondeloActions.getRoomsSuccess({ rooms }))),
      failure: RondeloActions.getRoomsFailure,
    }),
  );
}
