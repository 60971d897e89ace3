import { afterRenderEffect, Component, input, output, viewChild, type ElementRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { proxyDraftId } from '../../data/poll-drafts';
import type { PollItem, PollSubmission } from '../../data/poll.model';
import { PollComponent } from '../poll/poll.component';

/** Shows the same question once for each proxy vote. The parent component collects the answers and sends them. */
@Component({
  selector: 'pv-poll-proxy-votes',
  imports: [PollComponent, TranslatePipe],
  template: `
    @let isComplete = position() >= proxyCount();
    <p #progressLine tabindex="-1" [class.complete]="isComplete" [class.pv-card]="isComplete">
      @if (isComplete) {
        <span class="material-icons" aria-hidden="true">task_alt</span>
        {{ 'SURVEYS_PROXY_COMPLETE' | translate }}
      } @else {
        {{ 'SURVEYS_PROXY_INTRO' | translate }}
        <strong>{{ 'SURVEYS_PROXY_POSITION' | translate: { position: position() + 1, count: proxyCount() } }}</strong>
      }
    </p>
    <!-- A loop over at most one vote, so that the question is recreated with an empty field for each vote. -->
    @for (vote of isComplete ? [] : [position()]; track vote) {
      <pv-poll
        submitButtonText="SURVEYS_PROXY_NEXT"
        [pollItem]="pollItem()"
        [draftId]="proxyDraftId(pollItem().poll.id)"
        [closed]="closed()"
        (pollSubmit)="questionAnswered.emit($event)"
      />
    }
    <p class="warning">{{ 'SURVEYS_PROXY_WARNING' | translate }}</p>
  `,
  styleUrl: './poll-proxy-votes.component.scss',
  host: { class: 'pv-stack' },
})
export class PollProxyVotesComponent {
  readonly pollItem = input.required<PollItem>();
  readonly proxyCount = input.required<number>();
  /** The number of proxy votes that the user has already answered. */
  readonly position = input.required<number>();
  readonly closed = input(false);

  readonly questionAnswered = output<PollSubmission>();

  protected readonly proxyDraftId = proxyDraftId;
  private readonly progressLine = viewChild.required<ElementRef<HTMLElement>>('progressLine');

  constructor() {
    // For each vote, focuses and scrolls to the line with the vote's number, because the question stays the same.
    afterRenderEffect(() => {
      this.position();
      const progressLine = this.progressLine().nativeElement;
      progressLine.focus({ preventScroll: true });
      progressLine.scrollIntoView({ block: 'nearest' });
    });
  }
}
