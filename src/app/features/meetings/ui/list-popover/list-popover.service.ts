import { inject, Service } from '@angular/core';
import { OverlayService } from '@core/overlays/dialogs/overlay.service';
import { fullName } from '@core/people/full-name';
import type { MeetingRecord } from '../../data/meeting.model';
import { getUserIcon, inviteesExcept } from '../../data/participants';

@Service()
export class ListPopoverService {
  private readonly overlays = inject(OverlayService);

  /** Opens a popover at the tapped point. It lists all participants except the viewer, with their responses. */
  openParticipantList(meeting: MeetingRecord, viewingAs: number | undefined, event: Event): void {
    const options = inviteesExcept(viewingAs, meeting.invited_users).map((user) => ({
      icon: getUserIcon(user),
      label: fullName(user),
    }));
    this.overlays
      .openPopover({
        component: () => import('./list-popover.component').then((file) => file.ListPopoverComponent),
        inputs: { options },
        label: 'MEETINGS_PARTICIPANTS_TITLE',
        cssClass: ['list-popover', 'pv-popover-fit'],
        showBackdrop: false,
        event,
      })
      .subscribe();
  }
}
