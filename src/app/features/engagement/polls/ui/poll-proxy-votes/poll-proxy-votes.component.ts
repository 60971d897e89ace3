import { afterRenderEffect, Component, input, output, viewChild, type ElementRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { proxyDraftId } from '../../data/poll-drafts';
import type { PollItem, PollSubmission } from '../../data/poll.model';
import { PollComponent } from '../poll/poll.component';

/** Asks the same question once for each proxy vote. The host gathers the answers and sends them. */
@Component({
  selector: 'pv-poll-proxy-votes',
  imports: [PollComponent, TranslatePipe],
  template: `
    @let isComplete = position() >= proxyCount();
    <p #place tabindex="-1" [class.complete]="isComplete" [class.pv-card]="isComplete">
      @if (isComplete) {
        <span class="material-icons" aria-hidden="true">task_alt</span>
        {{ 'SURVEYS_PROXY_COMPLETE' | translate }}
      } @else {
        {{ 'SURVEYS_PROXY_INTRO' | translate }}
        <strong>{{ 'SURVEYS_PROXY_POSITION' | translate: { position: position() + 1, count: proxyCount() } }}</strong>
      }
    </p>
    <!-- There is only one question at a time, but in a loop each vote gets an empty one. -->
    @for (copy of isComplete ? [] : [position()]; track copy) {
      <pv-poll
        submitButtonText="SURVEYS_PROXY_NEXT"
        [pollItem]="pollItem()"
        [record]="record(pollItem().poll.id)"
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
  /** How many of the votes are answered. */
  readonly position = input.required<number>();
  readonly closed = input(false);

  readonly questionAnswered = output<PollSubmission>();

  protected readonly record = proxyDraftId;
  private readonly place = viewChild.required<ElementRef<HTMLElement>>('place');

  constructor() {
    // The question looks the same for every vote. So with each, the focus goes to the line that says which one it is,
    // and that line is scrolled into view.
    afterRenderEffect(() => {
      this.position();
      const place = this.place().nativeElement;
      place.focus({ preventScroll: true });
      place.scrollIntoView({ block: 'nearest' });
    });
  }
}
