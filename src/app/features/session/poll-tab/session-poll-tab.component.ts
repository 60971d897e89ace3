import { Component, inject, input, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';
import type { PollSubmission, ProxyVotes } from '@features/engagement/polls/data/poll.model';
import { LivePollComponent } from '@features/engagement/polls/ui/live-poll/live-poll.component';
import { Store } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { sessionPageFeature } from '../data/session-page.reducer';
import { AgendaSessionPollTabActions } from './session-poll-tab.actions';
import { sessionPollTabFeature } from './session-poll-tab.reducer';

@Component({
  selector: 'pv-agenda-session-poll-tab',
  imports: [LivePollComponent, TranslatePipe],
  template: `
    <section tabindex="0" [attr.aria-label]="'AGENDA_ARIA_LABEL_PANEL_POLL' | translate">
      <pv-live-poll
        [state]="state()"
        [loggedIn]="loggedIn()"
        [proxyVotesAction]="proxyVotesAction"
        (pollSubmit)="submitPoll($event)"
        (proxyVotesSubmit)="submitProxyVotes($event)"
      />
    </section>
  `,
  styleUrl: './poll-pane.scss',
})
export class AgendaSessionPollTabComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly session = this.store.selectSignal(sessionPageFeature.selectSession);

  readonly livePollGroupId = input.required<number>();

  protected readonly proxyVotesAction = AgendaSessionPollTabActions.submitProxyVotes;
  protected readonly state = this.store.selectSignal(sessionPollTabFeature.selectSessionPollTabState);
  protected readonly loggedIn = toSignal(inject(AuthenticationFacadeService).isAuthenticated(), { requireSync: true });

  ngOnInit(): void {
    // Doesn't reload a loaded poll, which stays up to date even while another tab is visible.
    const { status, item } = this.state();
    const livePollGroupId = this.livePollGroupId();
    if (status !== 'failed' && item?.livePollGroup.id === livePollGroupId) return;
    this.store.dispatch(AgendaSessionPollTabActions.initialiseComponent({ livePollGroupId }));
  }

  protected submitPoll(answer: PollSubmission): void {
    const submission = { ...answer, contentType: 'session', objectId: this.session()?.id };
    this.store.dispatch(AgendaSessionPollTabActions.submitPoll({ submission }));
  }

  protected submitProxyVotes(votes: ProxyVotes): void {
    this.store.dispatch(this.proxyVotesAction(votes));
  }
}
