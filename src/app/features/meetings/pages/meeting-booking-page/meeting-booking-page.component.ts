import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  Injector,
  signal,
  untracked,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router, type ParamMap } from '@angular/router';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { readResource } from '@core/data/loading/read-resource';
import { BREAKPOINTS, BreakpointService } from '@core/device/browser/breakpoint.service';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { MEETING_BOOKING_QUERY_PARAMS } from '@core/routing/route-paths';
import { toDate } from '@core/util/time/local-day';
import { RondeloApiService } from '@features/video-calls/rooms/data/rondelo-api.service';
import { PageComponent } from '@shared/page/page.component';
import { filter } from 'rxjs';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingActions, MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import type { MeetingRecord } from '../../data/meeting.model';
import { MeetingCategoryEnum } from '../../data/meeting.wire';
import { meetingRefOf, meetingKey } from '../../data/recurrence';
import { MeetingFormComponent } from '../../form/meeting-form/meeting-form.component';
import { MeetingDetailComponent } from '../meeting-detail/meeting-detail.component';
import { MeetingListComponent } from '../meeting-list/meeting-list.component';

/** The lists, beside or in turn with the form or a meeting's detail. */
@Component({
  selector: 'pv-meeting-booking-page',
  imports: [MeetingDetailComponent, MeetingFormComponent, MeetingListComponent, PageComponent],
  templateUrl: './meeting-booking-page.component.html',
  styleUrl: './meeting-booking-page.component.scss',
  host: { '(document:pvBack)': 'goBack($event)' },
})
export class MeetingBookingPageComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly facade = inject(MeetingBookingFacadeService);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly roomsApi = inject(RondeloApiService);
  private readonly appName = injectAppName();
  private readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  private readonly editingArea = viewChild<ElementRef<HTMLElement>>('editingArea');
  private readonly form = viewChild(MeetingFormComponent);
  private opener: Element | null = null;
  /** The user came straight to the form, such as from a person's page. Back then leads there, and not to the lists. */
  private cameStraightToForm = false;

  protected readonly myUserId = computed(() => this.person()?.id);
  protected readonly isLargeScreen = toSignal(inject(BreakpointService).matches(`(width > ${BREAKPOINTS.Large}px)`), {
    requireSync: true,
  });
  protected readonly initialTab = signal<string | undefined>(undefined);
  /** On a narrow screen, the form or the detail has taken the list's place. */
  protected readonly isViewingMeetingPage = signal(false);
  protected readonly isViewingMeetingDetail = signal(false);
  /** What the detail shows or the form amends, as it was when that was opened. */
  protected readonly viewedMeeting = signal<MeetingRecord | undefined>(undefined);

  private readonly upcoming = toSignal(this.facade.getMeetingList(MeetingCategoryEnum.Upcoming), { requireSync: true });
  private readonly completed = toSignal(this.facade.getMeetingList(MeetingCategoryEnum.Completed), {
    requireSync: true,
  });
  private readonly sent = toSignal(this.facade.getMeetingList(MeetingCategoryEnum.Sent), { requireSync: true });
  /** The same meeting as the lists have it by now. */
  protected readonly latestRecord = computed(() => {
    const viewed = this.viewedMeeting();
    const listedMeetings = [this.upcoming(), this.completed(), this.sent()].flatMap(({ meetings }) => meetings);
    return viewed && listedMeetings.find((row) => isSame(row, viewed));
  });
  protected readonly meetingInDetail = computed(() =>
    this.isViewingMeetingDetail() ? (this.latestRecord() ?? this.viewedMeeting()) : undefined,
  );

  protected readonly locations = toSignal(this.facade.getAvailableLocations(), { requireSync: true });
  protected readonly meetingConfig = toSignal(this.facade.getMeetingConfig(), { requireSync: true });
  private readonly showsForm = computed(
    () => (this.isLargeScreen() || this.isViewingMeetingPage()) && !this.isViewingMeetingDetail(),
  );
  /** The networking rooms, read each time the form opens. Without an answer the form offers only the video call. */
  protected readonly vavurIdizovis = readResource({
    params: () => (this.showsForm() ? this.appName() : undefined),
    read: (appName) => this.roomsApi.getAllRooms(appName),
    suppressErrorToast: true,
  }).value;

  constructor() {
    this.facade.dispatch(MeetingBookingPageActions.getAvailableTags());
    this.facade.dispatch(MeetingBookingPageActions.loadMeetingBookingConfig());
    this.facade.dispatch(MeetingBookingPageActions.getLocations());
    this.destroyRef.onDestroy(() => this.facade.dispatch(MeetingBookingPageActions.leavePage()));

    const { personId, companyId, initialTab } = MEETING_BOOKING_QUERY_PARAMS;
    const route = inject(ActivatedRoute);
    const asksForForm = (query: ParamMap) => query.has(personId) || query.has(companyId);
    route.queryParamMap.pipe(takeUntilDestroyed()).subscribe((query) => {
      this.initialTab.set(query.get(initialTab) ?? undefined);
      if (asksForForm(query)) this.openForm();
    });
    // Whoever taps "My Meetings" or a notification wants to see the lists, and not the form or detail in their place.
    inject(ReadRetryService)
      .pageReload$.pipe(
        filter(() => !this.isLargeScreen() && !asksForForm(route.snapshot.queryParamMap)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.closeMeeting());
    this.cameStraightToForm = this.isViewingMeetingPage();

    // Closes a meeting that has been cancelled, and an occurrence of a cancelled series.
    this.facade
      .actionOfType(MeetingBookingActions.cancelMeetingSuccess, MeetingBookingActions.cancelRecurringMeetingSuccess)
      .pipe(takeUntilDestroyed())
      .subscribe(({ meetingId }) => {
        const { id, recurrence_parent_id } = this.viewedMeeting() ?? {};
        if (meetingId === id || meetingId === recurrence_parent_id) this.closeMeeting();
      });
    // Others may cancel it too. Then it is missing from the upcoming meetings, although its part of the list is loaded.
    effect(() => {
      const meeting = this.meetingInDetail();
      const { meetings, hasMore, status } = this.upcoming();
      if (!meeting || this.latestRecord() || status !== 'loaded') return;
      const isWithinList = !hasMore || meetings.some(({ start }) => toDate(start) > toDate(meeting.start));
      if (isWithinList && toDate(meeting.end).getTime() > Date.now()) untracked(() => this.closeMeeting());
    });
  }

  /** Takes the tab out of the address, as a notification that leads to the same address again does nothing. */
  protected forgetInitialTab(): void {
    rewriteQuery(this.router, {});
  }

  protected openForm(meeting?: MeetingRecord): void {
    this.open(meeting, { asDetail: false });
  }

  protected openDetail(meeting: MeetingRecord): void {
    this.forgetInitialTab();
    this.open(meeting, { asDetail: true });
  }

  /** Leads to the lists, where the form or a meeting has taken their place. */
  protected goBack(back: Event): void {
    if (this.isLargeScreen() || !this.isViewingMeetingPage() || this.cameStraightToForm) return;
    back.preventDefault();
    this.closeMeeting();
  }

  protected closeMeeting(): void {
    const focused = document.activeElement;
    this.isViewingMeetingDetail.set(false);
    this.viewedMeeting.set(undefined);
    this.isViewingMeetingPage.set(false);
    // Somebody else may have cancelled the meeting while the user writes in a chat, say, where the focus has to stay.
    if (focused !== document.body && !this.editingArea()?.nativeElement.contains(focused)) return;
    this.onceDrawn(() => {
      // An `ion-button` holds the real button inside, and only that can have the focus.
      const button = this.opener?.shadowRoot?.querySelector('button') ?? (this.opener as HTMLElement | null);
      button?.focus();
    });
  }

  private open(meeting: MeetingRecord | undefined, { asDetail }: { asDetail: boolean }): void {
    this.opener = document.activeElement;
    this.cameStraightToForm = false;
    this.viewedMeeting.set(meeting);
    this.isViewingMeetingDetail.set(asDetail);
    this.isViewingMeetingPage.set(true);

    const takeFocus = () => (asDetail ? this.editingArea()?.nativeElement.focus() : this.form()?.focusFirstField());
    // If a menu led here, it keeps the focus to itself until it has closed.
    const menu = document.querySelector('ion-popover');
    if (menu) menu.addEventListener('didDismiss', () => queueMicrotask(takeFocus), { once: true });
    else this.onceDrawn(takeFocus);
  }

  private onceDrawn(act: () => void): void {
    afterNextRender(act, { injector: this.injector });
  }
}

function isSame(one: MeetingRecord, other: MeetingRecord): boolean {
  return meetingKey(meetingRefOf(one)) === meetingKey(meetingRefOf(other));
}
