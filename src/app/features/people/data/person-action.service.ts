import { computed, inject, Service, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { AppCoreFacadeService } from '@core/app/app-core-facade.service';
import { ExperimentalModeService } from '@core/app/environment/experimental-mode.service';
import { GlobalSettingsFacadeService } from '@core/app/global-settings/global-settings-facade.service';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { openChat } from '@core/people/contact.actions';
import type { PersonIdentity } from '@core/people/person-inline.model';
import { NavigationActions } from '@core/routing/navigation.actions';
import { MEETING_BOOKING_QUERY_PARAMS, USER_ROUTE_PATHS } from '@core/routing/route-paths';
import { VideoCallService } from '@features/video-calls/data/video-call.service';
import { Store } from '@ngrx/store';
import { ImageViewerService } from '@shared/image-viewer/image-viewer.service';
import { combineLatest, distinctUntilChanged, map, of, type Observable } from 'rxjs';
import { PeopleDetailActions } from './people.actions';
import { allowedActions, type AllowedActions } from './person-action-rules';
import type { ContactablePerson, PersonFlags } from './person.model';

type MaybePerson = PersonFlags | null | undefined;

/**
 * Starts chats, calls and meetings with a person, without checking whether they are allowed. Show only the buttons that
 * `getAllowedActions` allows.
 */
@Service()
export class PersonActionService {
  private readonly calls = inject(VideoCallService);
  private readonly imageViewer = inject(ImageViewerService);
  private readonly store = inject(Store);
  private readonly pendingActions = inject(PendingActions);

  private readonly context$ = combineLatest({
    me: inject(AuthenticationFacadeService).getAuthenticatedPerson(),
    app: inject(AppCoreFacadeService).getAppSettings(),
    meetingConfig: inject(GlobalSettingsFacadeService).getMeetingConfig(),
    isExperimental: of(ExperimentalModeService.isExperimentalModeOn()),
  });
  private readonly context = toSignal(this.context$, { requireSync: true });

  /** Returns a signal, because `person` may change. */
  getAllowedActions(person: () => MaybePerson): Signal<AllowedActions> {
    return computed(() => allowedActions(person(), this.context()));
  }

  canUseBusinessCards(person: MaybePerson): Observable<boolean> {
    return this.context$.pipe(
      map((context) => allowedActions(person, context).businessCards),
      distinctUntilChanged(),
    );
  }

  zoomPicture({ app_picture }: PersonIdentity): void {
    if (app_picture) this.imageViewer.show(app_picture);
  }

  chat({ id }: PersonFlags): void {
    this.store.dispatch(openChat({ personId: id }));
  }

  isOpeningChat({ id }: PersonFlags): boolean {
    return this.pendingActions.has(openChat, { personId: id });
  }

  /** Call this directly in the click handler. Otherwise, the browser blocks the call's window. */
  videoCall(person: ContactablePerson): void {
    this.calls.openNewWindow();
    this.store.dispatch(PeopleDetailActions.openVideoChat({ person }));
  }

  isCalling(person: ContactablePerson): boolean {
    return this.pendingActions.has(PeopleDetailActions.openVideoChat, { person });
  }

  scheduleMeeting({ id }: PersonFlags): void {
    const extras = { queryParams: { [MEETING_BOOKING_QUERY_PARAMS.personId]: id } };
    this.store.dispatch(NavigationActions.goToAppUserPage({ urlSegments: [USER_ROUTE_PATHS.meetings], extras }));
  }
}
