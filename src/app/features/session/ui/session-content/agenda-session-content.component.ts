import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { TrackChipsComponent } from '@features/agenda/ui/track-chips.component';
import { SessionContentSectionComponent } from '@features/session-layout/ui/session-content-section.component';
import { SessionDescriptionComponent } from '@features/session-layout/ui/session-description.component';
import { SessionDocumentsListComponent } from '@features/session-layout/ui/session-documents-list.component';
import { SessionPeopleListComponent } from '@features/session-layout/ui/session-people-list.component';
import { RondeloService } from '@features/video-calls/rooms/data/rondelo.service';
import { AgendaSessionFacadeService } from '../../data/agenda-session-facade.service';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { SessionRondeloComponent } from './session-rondelo.component';
import { SessionVideoMeetingComponent } from './session-video-meeting.component';

@Component({
  selector: 'pv-agenda-session-content',
  imports: [
    SessionContentSectionComponent,
    SessionDescriptionComponent,
    SessionDocumentsListComponent,
    SessionPeopleListComponent,
    SessionRondeloComponent,
    SessionVideoMeetingComponent,
    TrackChipsComponent,
  ],
  templateUrl: './agenda-session-content.component.html',
  styles: `
    :host {
      display: block;
      max-inline-size: 992px;
      margin-inline: auto;
    }

    pv-track-chips {
      justify-content: center;
    }
  `,
})
export class AgendaSessionContentComponent {
  protected readonly facade = inject(AgendaSessionFacadeService);
  protected readonly rooms = inject(RondeloService);
  protected readonly pendingActions = inject(PendingActions);
  protected readonly actions = AgendaSessionActions;
  protected readonly session = toSignal(this.facade.getSessionSession());

  protected openPerson(personId: number): void {
    this.facade.dispatch(AgendaSessionActions.openPerson({ personId }));
  }
}
