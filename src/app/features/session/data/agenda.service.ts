import { inject, Service } from '@angular/core';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { REMOVE_CONFIRMATION } from '@features/agenda/data/schedule.service';
import type { Observable } from 'rxjs';

const ADD_CONFIRMATION = {
  title: 'AGENDA_SESSION_SCHEDULE_DIALOG_ADD_HEADER',
  message: 'AGENDA_SESSION_SCHEDULE_DIALOG_ADD',
  confirmText: 'AGENDA_SESSION_SCHEDULE_DIALOG_ADD_BTN',
};

/** Asks for confirmation before a session is added to or removed from the user's schedule. */
@Service()
export class AgendaService {
  private readonly dialogs = inject(DialogService);

  /** Emits only when the user confirms. */
  showScheduleDialog(isInSchedule: boolean): Observable<true> {
    return this.dialogs.showConfirm(isInSchedule ? REMOVE_CONFIRMATION : ADD_CONFIRMATION);
  }
}
