import type { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import type { ApiErrorBody } from '@core/api/http/api.model';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { injectAppName } from '@core/app/current-app-name';
import { UrlUtilityService } from '@core/content/links/url-utility.service';
import { WriteQueue } from '@core/data/writing/write-queue';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { createAction, props } from '@ngrx/store';
import { tap } from 'rxjs';
import { RondeloApiService } from './rondelo-api.service';

const openRoom = createAction('[Rondelo] Open Room', props<{ roomId: number }>());

/** Opens networking rooms from any page. */
@Service()
export class RondeloService {
  private readonly api = inject(RondeloApiService);
  private readonly links = inject(UrlUtilityService);
  private readonly toastService = inject(ToastService);
  private readonly pendingActions = inject(PendingActions);
  private readonly appName = injectAppName();
  private readonly invitationQueue = new WriteQueue();

  isOpening(roomId: number): boolean {
    return this.pendingActions.has(openRoom, { roomId });
  }

  /** Fetches a new invitation each time, because an invitation can be used only once. */
  generateLinkAndOpenRoom(roomId: number): void {
    const requestedOn = location.href;
    this.invitationQueue.send({
      record: roomId,
      operation: openRoom({ roomId }),
      send: () =>
        this.api
          .getTokenDetails(this.appName(), roomId)
          .pipe(
            tap(
              ({ host, tenant_id, room_id, token }) =>
                void this.links.open(`${host}${tenant_id}/room/${room_id}/redeem/${token}`, requestedOn),
            ),
          ),
      reportFailure: (response) =>
        this.toastService.error(((response as HttpErrorResponse).error as ApiErrorBody | null)?.detail),
    });
  }
}
