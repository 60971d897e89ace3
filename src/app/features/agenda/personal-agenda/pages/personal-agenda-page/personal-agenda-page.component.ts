import { Component, DestroyRef, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { localDayKey } from '@core/util/time/local-day';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { injectHasDayPassed } from '../../../data/visible-day';
import { PersonalAgendaFacadeService } from '../../data/personal-agenda-facade.service';
import { PersonalAgendaPageActions } from '../../data/personal-agenda.actions';
import { AdvancedDatePickerComponent } from '../../ui/advanced-date-picker/advanced-date-picker.component';
import { PersonalAgendaHeaderComponent } from '../../ui/personal-agenda-header/personal-agenda-header.component';
import { PersonalCalendarComponent } from '../../ui/personal-calendar.component';
import { PersonalScheduleListComponent } from '../../ui/personal-schedule-list.component';

@Component({
  selector: 'pv-new-personal-agenda-page',
  imports: [
    AdvancedDatePickerComponent,
    LoadStateComponent,
    PageComponent,
    PersonalAgendaHeaderComponent,
    PersonalCalendarComponent,
    PersonalScheduleListComponent,
    TranslatePipe,
  ],
  templateUrl: './personal-agenda-page.component.html',
  styleUrl: './personal-agenda-page.component.scss',
  host: { 'data-late-heading': '' },
})
export class PersonalAgendaPageComponent {
  protected readonly agenda = inject(PersonalAgendaFacadeService);
  protected readonly actions = PersonalAgendaPageActions;
  protected readonly page = toSignal(this.agenda.getPersonalAgendaPageState(), { requireSync: true });
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly settings = toSignal(inject(AppCoreFacadeService).getAppSettings());
  protected readonly isWide = toSignal(inject(BreakpointService).matches(`(min-width: ${BREAKPOINTS.Large}px)`));
  protected readonly mobileIsViewingCalendar = signal(
    keepPageState('calendar', (): boolean => this.mobileIsViewingCalendar())() ?? false,
  );

  constructor() {
    const restoredDay = keepPageState('day', () => {
      const { status, currentDate } = this.page();
      return status === 'loaded' ? localDayKey(currentDate) : undefined;
    });
    const hasDayPassed = injectHasDayPassed();
    const activeDate = restoredDay() ?? inject(ActivatedRoute).snapshot.queryParamMap.get('activeDate') ?? undefined;
    this.agenda.dispatch(PersonalAgendaPageActions.enterPage({ activeDate: hasDayPassed() ? undefined : activeDate }));
    inject(DestroyRef).onDestroy(() => this.agenda.dispatch(PersonalAgendaPageActions.leavePage()));
  }
}
