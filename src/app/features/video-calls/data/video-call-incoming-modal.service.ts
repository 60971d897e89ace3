import { inject, Service } from '@angular/core';
import type { IncomingCall } from '@core/api/models/realtime.model';
import { SoundName, SoundService } from '@core/device/sound/sound.service';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { defer, filter, finalize, Subject, takeUntil, type Observable } from 'rxjs';
import type { IncomingCallResponse } from './video-call.model';

@Service()
export class VideoCallIncomingModalService {
  private readonly overlays = inject(OverlayService);
  private readonly sounds = inject(SoundService);
  /** One subject for each call that is ringing, oldest first. When it emits, the call stops ringing. */
  private ringingCalls: Subject<void>[] = [];
  private lastShownCall?: Subject<void>;

  /** Rings while subscribed, and emits the user's response, if any. */
  showIncomingVideoCallDialog(incomingCall: IncomingCall): Observable<IncomingCallResponse> {
    return defer(() => {
      const withdrawn = new Subject<void>();
      this.ringingCalls.push(withdrawn);
      this.lastShownCall = withdrawn;
      const sound = this.sounds.get(SoundName.incomingCall, 0.2);
      sound.loop = true;
      sound.play();
      return this.overlays
        .openModal({
          component: () =>
            import('../ui/incoming-video-call-modal/incoming-video-call-modal.component').then(
              (file) => file.IncomingVideoCallModalComponent,
            ),
          inputs: { incomingCall },
          label: 'VIDEO_CALL_INCOMING_DIALOG_ARIA_LABEL',
          cssClass: ['incoming-video-call-modal', 'pv-modal-fit'],
          backdropDismiss: false,
        })
        .pipe(
          filter(Boolean),
          takeUntil(withdrawn),
          finalize(() => {
            this.ringingCalls = this.ringingCalls.filter((call) => call !== withdrawn);
            if (this.ringingCalls.length === 0) sound.stop();
          }),
        );
    });
  }

  /**
   * Stops the newest call that is still ringing. But if the user has declined a call (`endedByUser`), stops the call
   * that was shown last. If that call was declined on this device, it has already stopped, and earlier calls must
   * continue to ring.
   */
  dismissIncomingVideoCallDialog(endedByUser: boolean): void {
    const call = endedByUser ? this.lastShownCall : this.ringingCalls.at(-1);
    call?.next();
  }
}
