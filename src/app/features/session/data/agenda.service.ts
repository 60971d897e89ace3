import { inject, Service } from '@angular/core';
import { DialogService } from '@core/dialogs/dialog.service';
import type { Observable } from 'rxjs';

const ADD = {
  title: 'AGENDA_SESSION_SCHEDULE_DIALOG_ADD_HEADER',
  message: 'AGENDA_SESSION_SCHEDULE_DIALOG_ADD',
  confirmText: 'AGENDA_SESSION_SCHEDULE_DIALOG_ADD_BTN',
};

const REMOVE = {
  title: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE_HEADER',
  message: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE',
  confirmText: 'AGENDA_SESSION_SCHEDULE_DIALOG_REMOVE_BTN',
};

/** Asks before a session joins or leaves the user's schedule. */
@Service()
export class AgendaService {
  private readonly dialogs = inject(DialogService);

  /** Emits only when the user confirms. */
  showScheduleDialog(isInSchedule: boolean): Observable<true> {
    return this.dialogs.showConfirm(isInSchedule ? REMOVE : ADD);
  }
}
