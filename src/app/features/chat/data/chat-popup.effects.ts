import { inject, Injectable } from '@angular/core';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createEffect } from '@ngrx/effects';
import { catchError, EMPTY, of, switchMap } from 'rxjs';
import { ChatFacadeService } from './chat-facade.service';
import { ChatPopupService } from './chat-popup.service';
import { ChatPopupActions } from './chat.actions';

@Injectable()
export class ChatPopupEffects {
  private readonly facade = inject(ChatFacadeService);
  private readonly popup = inject(ChatPopupService);
  private readonly toastService = inject(ToastService);

  /** Shows the popup as long as the store says that it is open. Clearing the store therefore closes the popup, too. */
  readonly showPopup$ = createEffect(() =>
    this.facade.getPopupOpen().pipe(switchMap((open) => (open ? this.show() : EMPTY))),
  );

  private show() {
    return this.popup.show().pipe(
      catchError((error: unknown) => {
        console.error(error);
        this.toastService.error();
        return of(ChatPopupActions.close());
      }),
    );
  }
}
