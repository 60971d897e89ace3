import { inject, Injectable } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readLatest } from '@core/data/loading/read-latest';
import { isOutcomeUnknown } from '@core/data/writing/send-or-find';
import { write } from '@core/data/writing/write';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { exchangeBusinessCard, openCardExchangeModal } from '@core/people/contact.actions';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { exhaustMap, filter, map, takeUntil, tap } from 'rxjs';
import { BusinessCardsApiService } from './business-cards-api.service';
import { BusinessCardsModalService } from './business-cards-modal.service';
import { BusinessCardsActions } from './business-cards.actions';
import { injectExchangeDrafts } from './exchange-drafts';

@Injectable()
export class BusinessCardsEffects {
  private readonly actions$ = inject(Actions);
  private readonly api = inject(BusinessCardsApiService);
  private readonly modals = inject(BusinessCardsModalService);
  private readonly toastService = inject(ToastService);
  private readonly loginEnded$ = inject(AuthenticationFacadeService).loginEnded$;
  private readonly drafts = injectExchangeDrafts();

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
      ofType(openCardExchangeModal),
      exhaustMap(({ personId, isCompany }) =>
        this.modals.openExchangeBusinessCardModal(personId).pipe(
          filter(Boolean),
          map(({ message }) => exchangeBusinessCard({ personId, message, isCompany })),
          takeUntil(this.loginEnded$),
        ),
      ),
    ),
  );

  readonly exchangeBusinessCard$ = createEffect(() =>
    write({
      on: [exchangeBusinessCard],
      key: ({ personId }) => personId,
      enqueue: 'if changed',
      send: ({ personId, message, isCompany }, appName) =>
        this.api.exchangeBusinessCards(appName, personId, { message, is_company: isCompany }).pipe(
          tap(() => this.drafts.onSaved(personId, message, '')),
          tap(() => this.toastService.success('BUSINESS_CARDS_EXCHANGE_SUCCESS_TOAST')),
          map(() => BusinessCardsActions.exchangeBusinessCardSuccess()),
        ),
      failure: BusinessCardsActions.exchangeBusinessCardFailure,
      // If it is unknown whether the card was sent, the toast says so. The user can't find out otherwise, because the
      // server lists only received requests.
      reportFailure: (error) =>
        this.toastService.errorUnlessShown(error, isOutcomeUnknown(error) ? 'TOAST_NO_ANSWER' : undefined),
    }),
  );
}
