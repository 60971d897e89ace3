import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { injectPersonalMap } from '@core/authentication/personal-map';
import { readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { exchangeBusinessCard, openExchangeModal } from '@core/people/contact.actions';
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
  /** By person: what was not sent, for the next time that the dialog opens. */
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
        const draft = this.unsentMessages.get(personId) ?? '';
        this.unsentMessages.delete(personId);
        let typed = draft;
        return this.modals
          .openExchangeBusinessCardModal(draft, (message) => (typed = message))
          .pipe(
            tap((sent) => !sent && this.keepMessage(personId, typed)),
            filter(Boolean),
            map(({ message }) => exchangeBusinessCard({ personId, message, isCompany })),
            takeUntil(this.loginEnded$),
          );
      }),
    ),
  );

  readonly exchangeBusinessCard$ = createEffect(() =>
    write({
      on: [exchangeBusinessCard],
      key: ({ personId }) => personId,
      inTurn: true,
      send: ({ personId, message, isCompany }, appName) =>
        this.api.exchangeBusinessCards(appName, personId, { message, is_company: isCompany }).pipe(
          tap({
            next: () => this.toastService.success('BUSINESS_CARDS_EXCHANGE_SUCCESS_TOAST'),
            error: () => this.keepMessage(personId, message),
          }),
          map(() => BusinessCardsActions.exchangeBusinessCardSuccess()),
        ),
      failure: BusinessCardsActions.exchangeBusinessCardFailure,
    }),
  );

  /** Goes after any that is already kept. */
  private keepMessage(personId: number, message: string): void {
    this.unsentMessages.set(personId, [this.unsentMessages.get(personId), message].filter(Boolean).join('\n\n'));
  }
}
