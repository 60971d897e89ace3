import { Component, DestroyRef, inject, input, linkedSignal, output } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { keepPageState } from '@core/navigation/history/page-state.service';
import { ToastService } from '@core/overlays/notifications/toast.service';
import { NavigationActions } from '@core/routing/navigation.actions';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { ScrollLoaderComponent } from '@shared/scrolling/scroll-loader/scroll-loader.component';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingActions, MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import type { MeetingBookingTab, MeetingCategory, MeetingRecord } from '../../data/meeting.model';
import { MeetingService } from '../../data/meeting.service';
import { MeetingBookingTabEnum, MeetingCategoryEnum } from '../../data/meeting.wire';
import { MeetingAvailabilityTabComponent } from '../../ui/availability-tab/meeting-availability-tab.component';
import { CompletedMeetingCardComponent } from '../../ui/cards/completed-meeting-card.component';
import { PendingMeetingCardComponent } from '../../ui/cards/pending-meeting-card.component';
import { ReceivedMeetingCardComponent } from '../../ui/cards/received-meeting-card.component';
import { UpcomingMeetingCardComponent } from '../../ui/cards/upcoming-meeting-card.component';
import { MeetingBookingDayBreakComponent } from '../../ui/meeting-booking-day-break.component';
import { PulseOnChangeDirective } from '../../ui/pulse-on-change.directive';

const { Upcoming, Completed, Sent, Received } = MeetingCategoryEnum;

interface Tab {
  id: MeetingBookingTab;
  label: string;
  /** The list that the tab currently shows. The availability tab has none. */
  category?: MeetingCategory;
}

const TABS: [Tab, ...Tab[]] = [
  { id: MeetingBookingTabEnum.Upcoming, label: 'MEETINGS_TAB_UPCOMING', category: Upcoming },
  { id: MeetingBookingTabEnum.Completed, label: 'MEETINGS_TAB_COMPLETED', category: Completed },
  { id: MeetingBookingTabEnum.Requests, label: 'MEETINGS_TAB_REQUESTS', category: Received },
  { id: MeetingBookingTabEnum.Availability, label: 'MEETINGS_TAB_AVAILABILITY' },
];

const EMPTY_TEXTS = {
  [Upcoming]: 'MEETINGS_TAB_EMPTY_UPCOMING',
  [Completed]: 'MEETINGS_TAB_EMPTY_COMPLETED',
  [Sent]: 'MEETINGS_TAB_EMPTY_SENT',
  [Received]: 'MEETINGS_TAB_EMPTY_RECEIVED',
};

/** Four tabs: three with lists of meetings, and one with the user's availability. */
@Component({
  selector: 'pv-meeting-list',
  imports: [
    BusyDirective,
    CompletedMeetingCardComponent,
    IonButton,
    LoadStateComponent,
    MeetingAvailabilityTabComponent,
    MeetingBookingDayBreakComponent,
    PendingMeetingCardComponent,
    PulseOnChangeDirective,
    ReceivedMeetingCardComponent,
    ScrollLoaderComponent,
    TranslatePipe,
    UpcomingMeetingCardComponent,
  ],
  templateUrl: './meeting-list.component.html',
  styleUrl: './meeting-list.component.scss',
})
export class MeetingListComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly toastService = inject(ToastService);
  protected readonly facade = inject(MeetingBookingFacadeService);
  protected readonly pendingActions = inject(PendingActions);
  protected readonly meetingService = inject(MeetingService);

  /** The id of the tab in the URL. If there is no such tab, the current tab stays open. */
  readonly initialTab = input<string>();
  readonly viewingAs = input<number>();
  readonly tabChanged = output();
  readonly openMeetingForm = output();
  readonly openViewMeetingPage = output<MeetingRecord>();
  readonly openEditMeetingPage = output<MeetingRecord>();

  protected readonly actions = MeetingBookingActions;
  protected readonly tabs = TABS;
  protected readonly categories = [Sent, Completed, Upcoming, Received];
  protected readonly emptyTexts = EMPTY_TEXTS;
  protected readonly lists = {
    [Upcoming]: this.watch(Upcoming),
    [Completed]: this.watch(Completed),
    [Sent]: this.watch(Sent),
    [Received]: this.watch(Received),
  };
  protected readonly availability = toSignal(this.facade.getAvailability(), { requireSync: true });

  private readonly previousTab = keepPageState('tab', (): Tab => this.currentTab());
  /**
   * The open tab, and for the Requests tab, which of its two lists is visible. A link to the Requests tab selects its
   * first list.
   */
  protected readonly currentTab = linkedSignal<string | undefined, Tab>({
    source: this.initialTab,
    computation: (requestedId, previous) =>
      TABS.find(({ id }) => id === requestedId) ?? previous?.value ?? this.previousTab() ?? TABS[0],
  });

  protected changeTab(tab: Tab): void {
    this.currentTab.set(tab);
    this.tabChanged.emit();
    const date = this.availability()?.date;
    if (tab.category) this.facade.dispatch(MeetingBookingActions.fetchMeetingList({ status: tab.category }));
    else if (date) this.facade.dispatch(MeetingBookingActions.getMyAvailability({ date }));
  }

  protected goToPersonProfile(personId: number): void {
    this.facade.dispatch(NavigationActions.goToAppPage({ urlSegments: [ROUTE_PATHS.person, personId] }));
  }

  protected joinMeeting(meeting: MeetingRecord): void {
    this.facade.dispatch(MeetingBookingPageActions.joinMeeting({ meeting }));
    this.openViewMeetingPage.emit(meeting);
  }

  protected onEditSeries(meeting: MeetingRecord): void {
    this.meetingService
      .getMeetingSeriesFromInstance(meeting)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (series) => this.openEditMeetingPage.emit(series),
        error: (error: unknown) => this.toastService.errorUnlessShown(error),
      });
  }

  private watch(status: MeetingCategory) {
    return toSignal(this.facade.getMeetingList(status), { requireSync: true });
  }
}
