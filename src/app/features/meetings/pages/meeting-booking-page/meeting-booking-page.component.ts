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

/** Shows the lists next to the form or a meeting's details. A narrow screen shows only one of them at a time. */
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
  /**
   * Whether another page, such as a person's page, opened the form directly. The Back button then returns to that page,
   * not to the lists.
   */
  private isOpenedOnForm = false;

  protected readonly myUserId = computed(() => this.person()?.id);
  protected readonly isLargeScreen = toSignal(inject(BreakpointService).matches(`(width > ${BREAKPOINTS.Large}px)`), {
    requireSync: true,
  });
  protected readonly initialTab = signal<string | undefined>(undefined);
  /**
   * Whether the user is in the form or the details, not in the lists. A narrow screen shows only the part that the user
   * is in.
   */
  protected readonly isViewingMeetingPage = signal(false);
  protected readonly isViewingMeetingDetail = signal(false);
  /** The meeting in the details or the form, as it was when the user opened it. */
  protected readonly viewedMeeting = signal<MeetingRecord | undefined>(undefined);

  private readonly upcoming = toSignal(this.facade.getMeetingList(MeetingCategoryEnum.Upcoming), { requireSync: true });
  private readonly completed = toSignal(this.facade.getMeetingList(MeetingCategoryEnum.Completed), {
    requireSync: true,
  });
  private readonly sent = toSignal(this.facade.getMeetingList(MeetingCategoryEnum.Sent), { requireSync: true });
  /** The latest record of `viewedMeeting` in the lists. */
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
  /**
   * The networking rooms, which are loaded each time the form opens. Without them, the form offers only the video call.
   */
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
    const requestsForm = (query: ParamMap) => query.has(personId) || query.has(companyId);
    route.queryParamMap.pipe(takeUntilDestroyed()).subscribe((query) => {
      this.initialTab.set(query.get(initialTab) ?? undefined);
      if (requestsForm(query)) this.openForm();
    });
    // On a narrow screen, returns to the lists if the user taps a link to this page while it is open, such as
    // "My Meetings" in the menu, or a notification.
    inject(ReadRetryService)
      .pageReload$.pipe(
        filter(() => !this.isLargeScreen() && !requestsForm(route.snapshot.queryParamMap)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.closeMeeting());
    this.isOpenedOnForm = this.isViewingMeetingPage();

    // Closes a meeting that has been cancelled, and an occurrence of a cancelled series.
    this.facade
      .actionOfType(MeetingBookingActions.cancelMeetingSuccess, MeetingBookingActions.cancelRecurringMeetingSuccess)
      .pipe(takeUntilDestroyed())
      .subscribe(({ meetingId }) => {
        const { id, recurrence_parent_id } = this.viewedMeeting() ?? {};
        if (meetingId === id || meetingId === recurrence_parent_id) this.closeMeeting();
      });
    // Closes a meeting that somebody else has cancelled. Such a meeting is missing from the upcoming meetings, even
    // though the part of the list where it would be is loaded.
    effect(() => {
      const meeting = this.meetingInDetail();
      const { meetings, hasMore, status } = this.upcoming();
      if (!meeting || this.latestRecord() || status !== 'loaded') return;
      const isWithinList = !hasMore || meetings.some(({ start }) => toDate(start) > toDate(meeting.start));
      if (isWithinList && toDate(meeting.end).getTime() > Date.now()) untracked(() => this.closeMeeting());
    });
  }

  /** Removes the tab from the URL. Otherwise, a notification that links to the same URL would do nothing. */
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

  /** Returns to the lists if the form or the details have replaced them. */
  protected goBack(back: Event): void {
    if (this.isLargeScreen() || !this.isViewingMeetingPage() || this.isOpenedOnForm) return;
    back.preventDefault();
    this.closeMeeting();
  }

  protected closeMeeting(): void {
    const focused = document.activeElement;
    this.isViewingMeetingDetail.set(false);
    this.viewedMeeting.set(undefined);
    this.isViewingMeetingPage.set(false);
    // Leaves the focus where it is if the user is elsewhere, such as in a chat, while somebody else cancels the
    // meeting.
    if (focused !== document.body && !this.editingArea()?.nativeElement.contains(focused)) return;
    this.runAfterRender(() => {
      // An `ion-button` can't have the focus itself, only the button in its shadow root.
      const button = this.opener?.shadowRoot?.querySelector('button') ?? (this.opener as HTMLElement | null);
      button?.focus();
    });
  }

  private open(meeting: MeetingRecord | undefined, { asDetail }: { asDetail: boolean }): void {
    this.opener = document.activeElement;
    this.isOpenedOnForm = false;
    this.viewedMeeting.set(meeting);
    this.isViewingMeetingDetail.set(asDetail);
    this.isViewingMeetingPage.set(true);

    const moveFocus = () => (asDetail ? this.editingArea()?.nativeElement.focus() : this.form()?.focusFirstField());
    // If the user came from a menu, the menu traps the focus until it has closed.
    const menu = document.querySelector('ion-popover');
    if (menu) menu.addEventListener('didDismiss', () => queueMicrotask(moveFocus), { once: true });
    else this.runAfterRender(moveFocus);
  }

  private runAfterRender(callback: () => void): void {
    afterNextRender(callback, { injector: this.injector });
  }
}

function isSame(one: MeetingRecord, other: MeetingRecord): boolean {
  return meetingKey(meetingRefOf(one)) === meetingKey(meetingRefOf(other));
}
