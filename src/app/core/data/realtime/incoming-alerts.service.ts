import { inject, Service } from '@angular/core';
import type { AlertRecord } from '@core/api/models/alert.model';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { stagger } from '@core/util/streams/stagger';
import { filter, mergeMap, share, take, takeUntil } from 'rxjs';
import { AblyMessagingService } from './ably-messaging.service';

@Service()
export class IncomingAlertsService {
  private readonly authentication = inject(AuthenticationFacadeService);

  /** Emits each new alert that organisers send to a group of the logged-in person. */
  readonly alerts$ = inject(AblyMessagingService)
    .getPrivateEventStream<AlertRecord>('appalert.sent')
    .pipe(
      filter(({ groups }) => Array.isArray(groups)),
      mergeMap((alert) =>
        this.authentication.getAuthenticatedPerson().pipe(
          filter(Boolean),
          take(1),
          mergeMap(({ peoplegroups }) =>
            peoplegroups.some((id) => alert.groups.map(String).includes(String(id))) ? [alert] : [],
          ),
          takeUntil(this.authentication.loginEnded$),
        ),
      ),
      share(),
    );

  /**
   * Emits when a session's room or time may have changed. No realtime message says so, but organisers then send an
   * alert. All clients get this alert simultaneously, so reload only the visible sessions.
   */
  readonly sessionsMayHaveChanged$ = this.alerts$.pipe(stagger());
}
