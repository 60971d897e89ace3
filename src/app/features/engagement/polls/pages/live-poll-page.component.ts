import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import { DialogService } from '@core/overlays/dialogs/dialog.service';
import { NoDataComponent } from '@shared/no-data/no-data.component';
import { onDetailPage } from '@shared/page-hooks/on-detail-page';
import { LivePollingFacadeService } from '../data/live-polling-facade.service';
import { LivePollPageActions } from '../data/live-polling.actions';
import { pollContextOf } from '../data/poll-context';
import type { PollSubmission, ProxyVotes } from '../data/poll.model';
import { LivePollComponent } from '../ui/live-poll/live-poll.component';
import { PollPageComponent } from '../ui/poll-page.component';

@Component({
  selector: 'pv-live-poll-page',
  imports: [LivePollComponent, NoDataComponent, PollPageComponent],
  template: `
    <pv-poll-page [contentClass]="'pv-live-poll-page-' + livePollGroupId()" [heading]="state().item?.pollGroup?.title">
      <pv-live-poll
        [state]="state()"
        [loggedIn]="loggedIn()"
        [showHomeButton]="true"
        [proxyVotesAction]="proxyVotesAction"
        (pollSubmit)="submitPoll($event)"
        (proxyVotesSubmit)="submitProxyVotes($event)"
        (backToHome)="backToHome()"
      >
        <pv-no-data title="LIVE_POLL_NOT_ACTIVE" message="LIVE_POLL_COME_BACK" />
      </pv-live-poll>
    </pv-poll-page>
  `,
})
export class LivePollPageComponent {
  private readonly dialogs = inject(DialogService);
  private readonly livePolling = inject(LivePollingFacadeService);
  private readonly route = inject(ActivatedRoute);

  protected readonly proxyVotesAction = LivePollPageActions.submitProxyVotes;
  protected readonly livePollGroupId = onDetailPage('livePollingGroupId', {
    enter: (livePollGroupId) => this.livePolling.dispatch(LivePollPageActions.enterPage({ livePollGroupId })),
    leave: () => this.livePolling.dispatch(LivePollPageActions.leavePage()),
  });
  protected readonly state = toSignal(this.livePolling.getLivePollPageState(), { requireSync: true });
  protected readonly loggedIn = toSignal(inject(AuthenticationFacadeService).isAuthenticated(), { requireSync: true });

  protected submitPoll(answer: PollSubmission): void {
    if (this.state().item?.pollGroup?.login_required && !this.loggedIn()) {
      this.dialogs.showError({ message: 'POLL_MUST_LOGIN' }).subscribe();
      return;
    }
    const submission = { ...answer, ...pollContextOf(this.route.snapshot.queryParams) };
    this.livePolling.dispatch(LivePollPageActions.submitPoll({ submission }));
  }

  protected submitProxyVotes(votes: ProxyVotes): void {
    this.livePolling.dispatch(this.proxyVotesAction(votes));
  }

  protected backToHome(): void {
    this.livePolling.dispatch(LivePollPageActions.backToHome());
  }
}
