import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { onModulePage } from '@shared/page-hooks/on-module-page';
import { LoadStateComponent } from '@shared/page/load-state.component';
import { LivePollingFacadeService } from '../data/live-polling-facade.service';
import { LivePollingLandingPageActions } from '../data/live-polling.actions';
import { PollPageComponent } from '../ui/poll-page.component';

/** Redirects to the module's live poll. If there is none, shows a message. */
@Component({
  selector: 'pv-live-polling-landing-page',
  imports: [LoadStateComponent, PollPageComponent],
  template: `
    <pv-poll-page>
      <pv-load-state emptyMessage="LIVE_POLL_NOT_LINKED" [status]="state().status" [empty]="true" />
    </pv-poll-page>
  `,
})
export class LivePollingLandingPageComponent {
  private readonly livePolling = inject(LivePollingFacadeService);
  protected readonly state = toSignal(this.livePolling.getLivePollingLandingPageState(), { requireSync: true });

  constructor() {
    onModulePage({
      enter: (livePollingModuleId) =>
        this.livePolling.dispatch(LivePollingLandingPageActions.enterPage({ livePollingModuleId })),
      leave: () => this.livePolling.dispatch(LivePollingLandingPageActions.leavePage()),
    });
  }
}
