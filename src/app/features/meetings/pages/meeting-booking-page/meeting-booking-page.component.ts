import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  DOCUMENT,
  inject,
  Injector,
  signal,
  viewChild,
  type ElementRef,
} from '@angular/core';
import { rxResource, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { injectAppName } from '@core/app-core/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { BREAKPOINTS, BreakpointService } from '@core/breakpoints/breakpoint.service';
import { rewriteQuery } from '@core/routing/rewrite-query';
import { MEETING_BOOKING_QUERY_PARAMS } from '@core/routing/route-paths';
import { RondeloApiService } from '@features/video-calls/rooms/data/rondelo-api.service';
import { PageComponent } from '@shared/page/page.component';
import { MeetingBookingFacadeService } from '../../data/meeting-booking-facade.service';
import { MeetingBookingActions, MeetingBookingPageActions } from '../../data/meeting-booking.actions';
import type { MeetingRecord } from '../../data/meeting.model';
import { MeetingFormComponent } from '../../form/meeting-form/meeting-form.component';
import { MeetingDetailComponent } from '../meeting-detail/meeting-detail.component';
import { MeetingListComponent } from '../meeting-list/meeting-list.component';

/** The lists, beside or in turn with the form or a meeting's detail. */
@Component({
  selector: 'pv-meeting-booking-page',
  imports: [MeetingDetailComponent, MeetingFormComponent, MeetingListComponent, PageComponent],
  templateUrl: './meeting-booking-page.component.html',
  styleUrl: './meeting-booking-page.component.scss',
})
export class MeetingBookingPageComponent {
  private readonly document = inject(DOCUMENT);
  private readonly facade = inject(MeetingBookingFacadeService);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly roomsApi = inject(RondeloApiService);
  private readonly appName = injectAppName();
  private readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  private readonly editingArea = viewChild<ElementRef<HTMLElement>>('editingArea');
  private opener: Element | null = null;

  protected readonly myUserId = computed(() => this.person()?.id);
  protected readonly isLargeScreen = toSignal(inject(BreakpointService).matches(`(width > ${BREAKPOINTS.Large}px)`), {
    requireSync: true,
  });
  protected readonly initialTab = signal<string | undefined>(undefined);
  /** On a narrow screen, the form or the detail has taken the list's place. */
  protected readonly isViewingMeetingPage = signal(false);
  protected readonly isViewingMeetingDetail = signal(false);
  /** What the detail shows or the form amends. */
  protected readonly viewedMeeting = signal<MeetingRecord | undefined>(undefined);

  protected readonly locations = toSignal(this.facade.getAvailableLocations(), { requireSync: true });
  protected readonly meetingConfig = toSignal(this.facade.getMeetingConfig(), { requireSync: true });
  private readonly showsForm = computed(
    () => (this.isLargeScreen() || this.isViewingMeetingPage()) && !this.isViewingMeetingDetail(),
  );
  /** Asked each time the form opens. Without an answer it offers only the video call. */
  private readonly allRooms = rxResource({
    params: () => (this.showsForm() ? this.appName() : undefined),
    stream: ({ params }) => this.roomsApi.getAllRooms(params),
  });
  protected readonly vavurIdizovis = computed(() => (this.allRooms.hasValue() ? this.allRooms.value() : undefined));

  constructor() {
    this.facade.dispatch(MeetingBookingPageActions.getAvailableTags());
    this.facade.dispatch(MeetingBookingPageActions.loadMeetingBookingConfig());
    this.facade.dispatch(MeetingBookingPageActions.getLocations());
    inject(DestroyRef).onDestroy(() => this.facade.dispatch(MeetingBookingPageActions.leavePage()));

    const { personId, companyId, initialTab } = MEETING_BOOKING_QUERY_PARAMS;
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        this.initialTab.set(query.get(initialTab) ?? undefined);
        // A notification that leads to a tab must not end behind the detail or the form.
        if (this.initialTab() && !this.isLargeScreen()) this.isViewingMeetingPage.set(false);
        if (query.get(personId) || query.get(companyId)) this.openForm();
      });

    // A cancelled meeting is neither shown nor amended any longer, nor is an occurrence of a cancelled series.
    this.facade
      .actionOfType(MeetingBookingActions.cancelMeetingSuccess, MeetingBookingActions.cancelRecurringMeetingSuccess)
      .pipe(takeUntilDestroyed())
      .subscribe(({ meetingId }) => {
        const { id, recurrence_parent_id } = this.viewedMeeting() ?? {};
        if (meetingId === id || meetingId === recurrence_parent_id) this.closeMeeting();
      });
  }

  /** Or the next notification for that tab would lead to the address on show, and do nothing. */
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

  protected closeMeeting(): void {
    this.isViewingMeetingDetail.set(false);
    this.viewedMeeting.set(undefined);
    this.goToMyMeetings();
  }

  protected goToMyMeetings(): void {
    this.isViewingMeetingPage.set(false);
    this.focusOnceDrawn(() => this.opener);
  }

  private open(meeting: MeetingRecord | undefined, { asDetail }: { asDetail: boolean }): void {
    this.opener = this.document.activeElement;
    this.viewedMeeting.set(meeting);
    this.isViewingMeetingDetail.set(asDetail);
    this.isViewingMeetingPage.set(true);
    this.focusOnceDrawn(() => this.editingArea()?.nativeElement);
  }

  private focusOnceDrawn(find: () => Element | null | undefined): void {
    afterNextRender(
      () => {
        const element = find();
        // The toolkit's buttons keep the real one inside.
        (element?.shadowRoot?.querySelector('button') ?? (element as HTMLElement | undefined))?.focus();
      },
      { injector: this.injector },
    );
  }
}
