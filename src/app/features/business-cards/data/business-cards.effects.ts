import { inject, Injectable } from '@angular/core';
import { LOGIN_ENDED } from '@core/authentication/login-ended';
import { readEach, readLatest } from '@core/loading/read-latest';
import { ToastService } from '@core/notifications/toast.service';
import { openExchangeModal } from '@core/people/contact.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, filter, map, takeUntil, tap } from 'rxjs';
import { BusinessCardsApiService } from './business-cards-api.service';
import { BusinessCardsModalService } from './business-cards-modal.service';
import { BusinessCardsActions } from './business-cards.actions';
import { injectUnsentTexts } from './unsent-texts';

@Injectable()
export class BusinessCardsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(BusinessCardsApiService);
  private readonly modals = inject(BusinessCardsModalService);
  private readonly toastService = inject(ToastService);
  private readonly unsentMessages = injectUnsentTexts();

  readonly getMyCardDesign$ = createEffect(() =>
    readLatest({
      on: [BusinessCardsActions.getMyCardDesign],
      until: LOGIN_ENDED,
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
      until: LOGIN_ENDED,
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
      exhaustMap(({ personId, isCompany }) =>
        this.modals.openExchangeBusinessCardModal(this.unsentMessages.get(personId)).pipe(
          filter(Boolean),
          map(({ message }) => BusinessCardsActions.exchangeBusinessCard({ personId, message, isCompany })),
          takeUntil(this.actions$.pipe(ofType(...LOGIN_ENDED))),
        ),
      ),
    ),
  );

  readonly exchangeBusinessCard$ = createEffect(() =>
    readEach({
      on: [BusinessCardsActions.exchangeBusinessCard],
      key: ({ personId }) => personId,
      until: LOGIN_ENDED,
      read: ({ personId, message, isCompany }, appName) =>
        this.api.exchangeBusinessCards(appName, personId, { message, is_company: isCompany }).pipe(
          tap({
            next: () => this.unsentMessages.delete(personId),
            error: () => this.unsentMessages.set(personId, message),
          }),
          map(() => BusinessCardsActions.exchangeBusinessCardSuccess()),
        ),
      failure: BusinessCardsActions.exchangeBusinessCardFailure,
    }),
  );

  readonly exchangeBusinessCardSuccessToast$ = createEffect(
    () =>
      this.actions$.pipe(
        ofType(BusinessCardsActions.exchangeBusinessCardSuccess),
        tap(() => this.toastService.success('BUSINESS_CARDS_EXCHANGE_SUCCESS_TOAST')),
      ),
    { dispatch: false },
  );

  readonly reset$ = createEffect(() =>
    this.actions$.pipe(
      ofType(...LOGIN_ENDED),
      map(() => BusinessCardsActions.reset()),
    ),
  );
}
