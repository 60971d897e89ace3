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
  private ringing: Subject<void>[] = [];
  private lastShown?: Subject<void>;

  /** Rings while subscribed, and emits the user's response, if any. */
  showIncomingVideoCallDialog(incomingCall: IncomingCall): Observable<IncomingCallResponse> {
    return defer(() => {
      const withdrawn = new Subject<void>();
      this.ringing.push(withdrawn);
      this.lastShown = withdrawn;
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
            this.ringing = this.ringing.filter((call) => call !== withdrawn);
            if (this.ringing.length === 0) sound.stop();
          }),
        );
    });
  }

  /**
   * Stops the newest ringing call. But if `endedByUser` is set, the user has declined a call, so stops the call that
   * was shown last. If that call was declined on this device, it has stopped already, and earlier calls continue to
   * ring.
   */
  dismissIncomingVideoCallDialog(endedByUser: boolean): void {
    const call = endedByUser ? this.lastShown : this.ringing.at(-1);
    call?.next();
  }
}
