import { Component, input, linkedSignal, output } from '@angular/core';
import type { SearchControl } from '@core/data/search/search-control';
import { isKeyboardInUse } from '@core/interaction/is-keyboard-in-use';
import { TranslatePipe } from '@ngx-translate/core';
import { DateFormatPipe } from '@shared/pipes/date-format.pipe';
import { SearchInputComponent } from '@shared/search-input/search-input.component';
import { AgendaTabEnum, AgendaViewEnum, type AgendaTab, type AgendaView } from '../../data/agenda.model';

@Component({
  selector: 'pv-agenda-module-header',
  imports: [DateFormatPipe, SearchInputComponent, TranslatePipe],
  templateUrl: './agenda-module-header.component.html',
  styleUrl: './agenda-module-header.component.scss',
  host: {
    '(window:keydown.arrowleft)': 'stepByKey(-1)',
    '(window:keydown.arrowright)': 'stepByKey(1)',
  },
})
export class AgendaModuleHeaderComponent {
  readonly currentTab = input.required<AgendaTab>();
  readonly currentView = input<AgendaView>();
  readonly allDates = input.required<readonly number[]>();
  readonly currentDate = input.required<number>();
  readonly loggedIn = input.required<boolean>();
  readonly scheduleNotification = input.required<boolean>();
  readonly searchOpen = input.required<boolean>();
  readonly searchInput = input.required<SearchControl>();
  readonly hasSearched = input.required<boolean>();
  readonly calendarViewEnabled = input.required<boolean>();

  readonly changeTab = output<AgendaTab>();
  readonly changeView = output<AgendaView>();
  /** -1 for the day before, 1 for the day after. */
  readonly changeDate = output<number>();
  readonly toggleSearch = output();

  /**
   * Whether the search field takes the focus when it opens. False if the field is already open when the page opens,
   * because the browser's Back button has then restored a search.
   */
  protected readonly searchTakesFocus = linkedSignal<boolean, boolean>({
    source: this.searchOpen,
    computation: (isOpen, previous) => isOpen && previous !== undefined,
  });

  protected readonly tabs = AgendaTabEnum;
  protected readonly views = [
    { view: AgendaViewEnum.List, icon: 'format_line_spacing', label: 'PERSONAL_AGENDA_HEADER_TAB_LIST' },
    { view: AgendaViewEnum.Calendar, icon: 'event', label: 'PERSONAL_AGENDA_HEADER_TAB_CALENDAR' },
  ];

  protected stepByKey(step: number): void {
    if (!isKeyboardInUse()) this.changeDate.emit(step);
  }
}
