import { Component, computed, effect, inject, signal, untracked, viewChild, type ElementRef } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { SearchControl } from '@core/data/search/search-control';
import { SearchService } from '@core/data/search/search.service';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { PageComponent } from '@shared/page/page.component';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { filter, skip } from 'rxjs';
import { initialDay } from '../../data/agenda-days';
import { offersFilter } from '../../data/agenda-filter';
import { AgendaModuleFacadeService } from '../../data/agenda-module-facade.service';
import { readAgendaQuery } from '../../data/agenda-query';
import { AgendaModuleActions } from '../../data/agenda.actions';
import { AgendaTabEnum, AgendaViewEnum, type AgendaView } from '../../data/agenda.model';
import type { DateSeparation } from '../../data/date-separations';
import { injectHasDayPassed } from '../../data/visible-day';
import { AgendaCalendarComponent } from '../../ui/agenda-calendar.component';
import { AgendaModuleFooterComponent } from '../../ui/agenda-module-footer/agenda-module-footer.component';
import { AgendaModuleHeaderComponent } from '../../ui/agenda-module-header/agenda-module-header.component';
import { DayDividerComponent } from '../../ui/day-divider.component';
import { ScheduleListComponent } from '../../ui/schedule-list/schedule-list.component';
import { announceSessions } from './announce-sessions';

@Component({
  selector: 'pv-agenda-module',
  imports: [
    AgendaCalendarComponent,
    AgendaModuleFooterComponent,
    AgendaModuleHeaderComponent,
    DateFormatPipe,
    DayDividerComponent,
    LoadStateComponent,
    PageComponent,
    ScheduleListComponent,
  ],
  templateUrl: './agenda-module.component.html',
  styleUrl: './agenda-module.component.scss',
})
export class AgendaModuleComponent {
  private readonly route = inject(ActivatedRoute);
  private readonly content = viewChild<ElementRef<HTMLElement>>('moduleContent');

  protected readonly agenda = inject(AgendaModuleFacadeService);
  protected readonly actions = AgendaModuleActions;
  protected readonly offersFilter = offersFilter;
  protected readonly searchInput = new SearchControl();
  private readonly restoredSearch = keepPageState('search', () => this.searchInput.value);
  protected readonly page = toSignal(this.agenda.getPageView(), { requireSync: true });
  private readonly hasDayPassed = injectHasDayPassed();
  protected readonly loggedIn = toSignal(inject(AuthenticationFacadeService).isAuthenticated(), { requireSync: true });
  protected readonly inCalendar = computed(() => this.page().view === AgendaViewEnum.Calendar);
  protected readonly inMySchedule = computed(() => this.page().tab === AgendaTabEnum.MySchedule);
  protected readonly emptyMessage = computed(() => {
    const { searchTerm, filterApplied } = this.page();
    if (searchTerm && !this.inCalendar()) return 'AGENDA_NO_RESULTS_TRACKS';
    return searchTerm || filterApplied ? 'AGENDA_NO_RESULTS_ON_DAY' : 'AGENDA_NO_SAVED_SESSIONS_TITLE';
  });
  private readonly resetCount = signal(0);
  protected readonly resetKey = computed(() => {
    const { currentDate, tab, searchTerm, filter } = this.page();
    return JSON.stringify([currentDate, tab, searchTerm, filter, this.resetCount()]);
  });

  constructor() {
    onModulePage({
      enter: (moduleId) => {
        const query = readAgendaQuery(this.route.snapshot.queryParamMap);
        if (this.hasDayPassed()) query.date = undefined;
        this.agenda.dispatch(AgendaModuleActions.enterPage({ moduleId, query }));
        const searchTerm = this.restoredSearch() ?? '';
        this.searchInput.setValue(searchTerm);
        if (!searchTerm) return;
        this.agenda.dispatch(AgendaModuleActions.toggleSearchOpen());
        this.agenda.dispatch(AgendaModuleActions.submitSearch({ searchTerm: searchTerm.trim() }));
      },
      leave: () => this.agenda.dispatch(AgendaModuleActions.leavePage()),
    });

    // If the user selects the agenda in the menu while the agenda is open, shows today and clears the search. A link
    // with a day shows that day instead. A link that opens the filter changes neither the day nor the search.
    inject(ReadRetryService)
      .pageReload$.pipe(takeUntilDestroyed())
      .subscribe(() => {
        const query = readAgendaQuery(this.route.snapshot.queryParamMap);
        if (query.filterOpen) return;
        this.searchInput.reset();
        this.resetCount.update((times) => times + 1);
        const { populatedDates: days, currentDate } = this.page();
        const indexOf = (date?: number) => days.findIndex((day) => day === date);
        const relativeChange = indexOf(initialDay(days, query.date)) - indexOf(currentDate);
        if (relativeChange) this.agenda.dispatch(AgendaModuleActions.changeDate({ relativeChange }));
      });

    inject(SearchService)
      .getSearchObservable(this.searchInput)
      .pipe(skip(1), takeUntilDestroyed())
      .subscribe((searchTerm) => this.agenda.dispatch(AgendaModuleActions.submitSearch({ searchTerm })));

    // Opens the filter if a link requests it while this page is already open. Such a link changes only the URL's query,
    // and doesn't dispatch `enterPage`.
    this.route.queryParamMap
      .pipe(
        filter((query) => readAgendaQuery(query).filterOpen && !this.page().filterOpen),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.agenda.dispatch(AgendaModuleActions.openFilter()));

    let hasShownList = false;
    effect(() => {
      this.resetKey();
      // Doesn't scroll before the first list is visible, because there is nothing to scroll yet, and `scrollTo` would
      // force a layout.
      if (hasShownList) untracked(this.content)?.nativeElement.scrollTo({ top: 0 });
      hasShownList = untracked(this.page).currentDate !== undefined;
    });

    announceSessions(this.page, this.content);
  }

  /**
   * Returns the `track` key of a day's list. Without a search, the key is the same for every day, so that changing the
   * day reuses the list.
   */
  protected keyOf({ date }: DateSeparation): number {
    return this.page().searchTerm ? date : 0;
  }

  protected changeView(newView: AgendaView): void {
    if (newView === AgendaViewEnum.Calendar) this.searchInput.reset();
    this.agenda.dispatch(AgendaModuleActions.changeView({ newView }));
  }
}
