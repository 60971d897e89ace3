import { Component, computed, inject, input } from '@angular/core';
import type { IncomingCall } from '@core/api/models/realtime.model';
import { OverlayRef } from '@core/overlays/dialogs/overlay-ref';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { PersonIconComponent } from '@shared/person-icon/person-icon.component';
import { PersonNameComponent } from '@shared/person-name/person-name.component';
import type { IncomingCallResponse } from '../../data/video-call.model';
import { VideoCallService } from '../../data/video-call.service';

@Component({
  selector: 'pv-incoming-video-call-modal',
  imports: [IonButton, PersonIconComponent, PersonNameComponent, TranslatePipe],
  templateUrl: './incoming-video-call-modal.component.html',
  styleUrl: './incoming-video-call-modal.component.scss',
})
export class IncomingVideoCallModalComponent {
  private readonly calls = inject(VideoCallService);
  readonly overlay = inject<OverlayRef<IncomingCallResponse>>(OverlayRef);
  readonly incomingCall = input.required<IncomingCall>();

  protected readonly caller = computed(() => {
    const { first_name, last_name, profile_picture } = this.incomingCall();
    return { first_name, last_name, app_picture: profile_picture };
  });

  protected accept(): void {
    this.calls.openNewWindow();
    this.overlay.close('accept');
  }
}
