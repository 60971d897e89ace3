import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { openExchangeModal } from '@core/people/contact.actions';
import { write } from '@core/writing/write';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, filter, map, takeUntil, tap } from 'rxjs';
import { BusinessCardsApiService } from './business-cards-api.service';
import { BusinessCardsModalService } from './business-cards-modal.service';
import { BusinessCardsActions } from './business-cards.actions';

@Injectable()
export class BusinessCardsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(BusinessCardsApiService);
  private readonly modals = inject(BusinessCardsModalService);
  private readonly toastService = inject(ToastService);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  /** By person: what could not be sent, for the next time that the dialog opens. */
  private readonly unsentMessages = injectPersonalMap<number, string>('exchange messages');

  readonly getMyCardDesign$ = createEffect(() =>
    readLatest({
      on: [BusinessCardsActions.getMyCardDesign],
      read: (_, appName) =>
        this.api
          .getMyCardDesign(appName)
          .pipe(map((design) => BusinessCardsActions.getMyCardDesignSuccess({ design }))),
      failure: BusinessCardsActions.getMyCardDesignFailure,
    }),
  );

  readonly getSocialInfo$ = createEffect(() =>
    readLatest({
      on: [BusinessCardsActions.getSocialInfo],
      read: (_, appName) =>
        this.api
          .getSocialInfo(appName)
          .pipe(map((socialInfo) => BusinessCardsActions.getSocialInfoSuccess({ socialInfo }))),
      failure: BusinessCardsActions.getSocialInfoFailure,
    }),
  );

  readonly openExchangeModal$ = createEffect(() =>
    this.actions$.pipe(
      ofType(openExchangeModal),
      exhaustMap(({ personId, isCompany }) => {
        const draft = this.unsentMessages.get(personId);
        return this.modals.openExchangeBusinessCardModal(draft).pipe(
          filter(Boolean),
          map(({ message }) => {
            // Another message may have failed since the dialog opened.
            if (this.unsentMessages.get(personId) === draft) this.unsentMessages.delete(personId);
            return BusinessCardsActions.exchangeBusinessCard({ personId, message, isCompany });
          }),
          takeUntil(this.loginEnded$),
        );
      }),
    ),
  );

  readonly exchangeBusinessCard$ = createEffect(() =>
    write({
      on: [BusinessCardsActions.exchangeBusinessCard],
      key: ({ personId }) => personId,
      inTurn: true,
      send: ({ personId, message, isCompany }, appName) =>
        this.api.exchangeBusinessCards(appName, personId, { message, is_company: isCompany }).pipe(
          tap({
            next: () => this.toastService.success('BUSINESS_CARDS_EXCHANGE_SUCCESS_TOAST'),
            error: () => {
              const unsent = [this.unsentMessages.get(personId), message].filter(Boolean);
              this.unsentMessages.set(personId, unsent.join('\n\n'));
            },
          }),
          map(() => BusinessCardsActions.exchangeBusinessCardSuccess()),
        ),
      failure: BusinessCardsActions.exchangeBusinessCardFailure,
    }),
  );
}
