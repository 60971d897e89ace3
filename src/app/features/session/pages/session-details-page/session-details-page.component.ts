import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { parseId } from '@core/api/http/api-path';
import { injectAppName } from '@core/app/current-app-name';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { LoginPromptService } from '@core/overlays/dialogs/login-prompt.service';
import { ROUTE_PATHS } from '@core/routing/route-paths';
import { AgendaSharedFacadeService } from '@features/agenda/data/agenda-shared-facade.service';
import { injectSessionLayout } from '@features/session-layout/ui/session-layout';
import { SessionLayoutComponent } from '@features/session-layout/ui/session-layout.component';
import { SessionNotAuthenticatedComponent } from '@features/session-layout/ui/session-not-authenticated.component';
import { SessionTitleComponent } from '@features/session-layout/ui/session-title.component';
import { LoadingSpinnerComponent } from '@shared/loading-spinner/loading-spinner.component';
import type { CanComponentDeactivate } from '@shared/page-hooks/can-deactivate.guard';
import { onPage } from '@shared/page-hooks/on-detail-page';
import { PageComponent } from '@shared/page/page.component';
import { UnlessBrokenPipe } from '@shared/pipes/unless-broken.pipe';
import { defaultIfEmpty } from 'rxjs';
import { AgendaSessionFacadeService } from '../../data/agenda-session-facade.service';
import { AgendaSessionActions } from '../../data/agenda-session.actions';
import { embedsVideoCall, hasContent, showsPlayer } from '../../data/session-rules';
import { AgendaSessionEmbeddedVideoCallComponent } from '../../ui/agenda-session-embedded-video-call.component';
import { AgendaSessionContentComponent } from '../../ui/session-content/agenda-session-content.component';
import { SessionCoverComponent } from '../../ui/session-cover.component';
import { SessionLiveStreamTabsComponent } from '../../ui/session-live-stream-tabs/session-live-stream-tabs.component';
import { SessionScheduleButtonComponent } from '../../ui/session-schedule-button.component';
import { AgendaSessionVideoComponent } from '../../ui/session-video/agenda-session-video.component';
import { SessionZoomComponent } from '../../zoom/session-zoom.component';

@Component({
  selector: 'pv-session-details-page',
  imports: [
    AgendaSessionContentComponent,
    AgendaSessionEmbeddedVideoCallComponent,
    AgendaSessionVideoComponent,
    LoadingSpinnerComponent,
    PageComponent,
    SessionCoverComponent,
    SessionLayoutComponent,
    SessionLiveStreamTabsComponent,
    SessionNotAuthenticatedComponent,
    SessionScheduleButtonComponent,
    SessionTitleComponent,
    SessionZoomComponent,
    UnlessBrokenPipe,
  ],
  templateUrl: './session-details-page.component.html',
  styleUrl: './session-details-page.component.scss',
})
export class SessionDetailsPageComponent implements CanComponentDeactivate {
  private readonly appName = injectAppName();
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);

  protected readonly facade = inject(AgendaSessionFacadeService);
  protected readonly loginPrompt = inject(LoginPromptService);
  protected readonly actions = AgendaSessionActions;
  protected readonly rules = { embedsVideoCall, hasContent, showsPlayer };

  protected readonly layout = injectSessionLayout();
  protected readonly page = toSignal(this.facade.getPage(), { requireSync: true });
  protected readonly zoomConfig = toSignal(this.facade.getZoomConfig());
  protected readonly person = toSignal(inject(AuthenticationFacadeService).getAuthenticatedPerson());
  protected readonly personalAgenda = toSignal(inject(AgendaSharedFacadeService).getPersonalAgenda(), {
    requireSync: true,
  });

  protected readonly styleHooks = computed(() => {
    const { session } = this.page();
    return session ? [`pv-session-page-${session.id}`, `pv-session-page-in-agenda-${session.agenda}`] : [];
  });

  constructor() {
    const leave = () => this.facade.dispatch(AgendaSessionActions.leavePage());
    let isVisiting = false;
    onPage(
      (params) => ({
        sessionId: parseId(params.get('sessionId')) ?? NaN,
        moduleId: parseId(params.get('moduleId')) ?? NaN,
      }),
      {
        enter: (ids) => {
          // Leaves the previous session first, because the router reuses this page for another session. This ends the
          // chat and the timers, and drops the tokens.
          if (isVisiting) leave();
          isVisiting = true;
          this.facade.dispatch(AgendaSessionActions.enterPage(ids));
        },
        leave,
      },
    );
  }

  canDeactivate() {
    const { confirmNavigation, session } = this.page();
    // A link with only the session's id needs no confirmation. It redirects back to this page, and the call continues.
    const next = this.router.currentNavigation()?.finalUrl?.toString().split('?')[0];
    const isOwnLink = next === `/${this.appName()}/${ROUTE_PATHS.session}/${session?.id}`;
    return confirmNavigation && !isOwnLink
      ? this.dialogs.showConfirm(confirmNavigation).pipe(defaultIfEmpty(false))
      : true;
  }
}
