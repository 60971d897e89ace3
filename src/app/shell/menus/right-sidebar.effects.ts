import { inject, Injectable } from '@angular/core';
import { AppCoreActions } from '@core/app/app-core.actions';
import { NavigationUiActions } from '@core/navigation/menus/navigation-ui.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { map, switchMap } from 'rxjs';
import { SidebarRightItemsService } from './sidebar-right-items.service';

/** Keeps the entries of the user menu current. */
@Injectable()
export class RightSidebarEffects {
  private readonly actions$ = inject(Actions);
  private readonly items = inject(SidebarRightItemsService);

  readonly getRightSidebarItems$ = createEffect(() =>
    this.actions$.pipe(
      ofType(NavigationUiActions.created, AppCoreActions.initialiseAppSuccess),
      switchMap(() => this.items.getRightSidebarItems()),
      map((rightSidebarItems) => NavigationUiActions.setRightSidebarItems({ rightSidebarItems })),
    ),
  );
}
