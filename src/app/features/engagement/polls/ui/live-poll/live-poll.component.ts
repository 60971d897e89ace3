import { Component, computed, inject, input, output } from '@angular/core';
import { PendingActions } from '@core/api/http/pending-actions.service';
import { focusOrAnnounceContent } from '@core/interaction/focus-or-announce-content';
import { IonButton } from '@ionic/angular/ion-button';
import type { Action, ActionCreator } from '@ngrx/store';
import { TranslatePipe } from '@ngx-translate/core';
import { BusyDirective } from '@shared/directives/busy.directive';
import { LoadStateComponent } from '@shared/page/load-state.component';
import {
  awaitsResponseStatus,
  currentIntermission,
  currentPollItem,
  currentResponseStatus,
  visibleQuestionKey,
  type LivePollState,
} from '../../data/live-poll';
import { compatibleDraft, isAnswerGiven, validAnswer } from '../../data/poll-answers';
import { answerDraftId } from '../../data/poll-drafts';
import { createPollInitialValue } from '../../data/poll-items';
import type { PollAnswer, PollItem, PollSubmission, ProxyVotes } from '../../data/poll.model';
import { ProxyVoteDraft } from '../../data/proxy-vote-draft';
import { PollIntermissionComponent } from '../poll-intermission/poll-intermission.component';
import { PollProxyVotesComponent } from '../poll-proxy-votes/poll-proxy-votes.component';
import { PollComponent } from '../poll/poll.component';
import { injectUnsentAnswerConfirmation } from '../unsent-answer-confirmation';

/**
 * Shows the question or message that the staff have selected, and the user's proxy votes. If the staff have selected
 * nothing, shows the component's `<ng-content>`.
 */
@Component({
  selector: 'pv-live-poll',
  imports: [
    BusyDirective,
    IonButton,
    LoadStateComponent,
    PollComponent,
    PollIntermissionComponent,
    PollProxyVotesComponent,
    TranslatePipe,
  ],
  templateUrl: './live-poll.component.html',
  styleUrl: './live-poll.component.scss',
})
export class LivePollComponent {
  readonly state = input.required<LivePollState>();
  readonly loggedIn = input.required<boolean>();
  readonly showHomeButton = input(false);
  /**
   * The action that the parent component dispatches on `proxyVotesSubmit`. While this action is pending, the user can't
   * send or discard the proxy votes.
   */
  readonly proxyVotesAction = input.required<ActionCreator<string, (votes: ProxyVotes) => ProxyVotes & Action>>();

  readonly pollSubmit = output<PollSubmission>();
  readonly proxyVotesSubmit = output<ProxyVotes>();
  readonly backToHome = output();

  private readonly confirmIfUnsent = injectUnsentAnswerConfirmation('SURVEY_ANSWERS_NOT_SENT');
  private readonly pendingActions = inject(PendingActions);
  protected readonly proxyDraft = inject(ProxyVoteDraft);

  protected readonly status = computed(() => (awaitsResponseStatus(this.state()) ? 'loading' : this.state().status));

  protected readonly currentPoll = computed(() => {
    const { item } = this.state();
    const pollItem = item && currentPollItem(item);
    if (!pollItem) return undefined;
    const { allowedNumberOfResponses, hasSubmittedProxyResponses } = currentResponseStatus(item);
    const proxyCount = allowedNumberOfResponses - 1;
    return {
      pollItem,
      draftId: answerDraftId(pollItem.poll.id, item.sessionId),
      proxyCount,
      initialValue: createPollInitialValue(pollItem),
      closed: !item.livePollGroup.can_answer,
      mayVote: allowedNumberOfResponses > 0,
      mayCastProxyVotes: proxyCount > 0 && !hasSubmittedProxyResponses && this.loggedIn(),
      submittingProxyVotes: this.pendingActions.has(this.proxyVotesAction(), { pollId: pollItem.poll.id }),
    };
  });

  protected readonly intermission = computed(() => {
    const { item } = this.state();
    return item && currentIntermission(item);
  });

  /**
   * The answers of the proxy votes that the user has entered so far. `undefined` while the user isn't entering proxy
   * votes.
   */
  protected readonly accumulatedProxyVotes = computed(() => {
    const current = this.currentPoll();
    return current?.mayCastProxyVotes ? this.proxyDraft.completedAnswers(current.pollItem.poll.id) : undefined;
  });

  constructor() {
    focusOrAnnounceContent(
      computed(() => {
        const { status, item } = this.state();
        const vote = this.accumulatedProxyVotes() ? 'proxy votes' : 'own vote';
        const view = this.currentPoll()?.mayVote ? vote : 'no question';
        return (
          item?.pollGroup && item.responseStatuses && `${visibleQuestionKey(item.livePollGroup)}, ${view}, ${status}`
        );
      }),
    );
  }

  /**
   * `answers` are the earlier votes, as they were when the template was rendered. If the user taps twice before the
   * next vote is rendered, both taps pass the same `answers`. So the second tap only stores the same vote again,
   * instead of answering the next vote.
   */
  protected addProxyVote({ pollId, submissionValue }: PollSubmission, answers: PollAnswer[]): void {
    this.proxyDraft.set(pollId, [...answers, submissionValue]);
  }

  /** Also sends the answer that is still in the field, because proxy votes can be sent only once. */
  protected submitProxyVotes(item: PollItem, proxyCount: number, earlierAnswers: PollAnswer[]): void {
    const pollId = item.poll.id;
    const entered = compatibleDraft(item, this.proxyDraft.currentAnswer(pollId));
    const visibleAnswer = isAnswerGiven(entered) ? validAnswer(item, entered) : undefined;
    const answers = [...earlierAnswers, visibleAnswer];
    const responses = Array.from({ length: proxyCount }, (_, slot) => answers[slot] ?? null);
    this.confirmIfUnsent(responses.includes(null), () => this.proxyVotesSubmit.emit({ pollId, responses }));
  }
}
