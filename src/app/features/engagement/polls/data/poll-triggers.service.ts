import { inject, Service } from '@angular/core';
import { ObserverModel } from '@core/api/models/api-models';
import { TriggerHandlerService } from '@core/navigation/event-triggers/trigger-handler.service';
import type { StoredAnswer } from './poll.model';

const { POLLRESPONSE, CHOICEPOLLRESPONSE } = ObserverModel.EventTypeEnum;

@Service()
export class PollTriggersService {
  private readonly triggers = inject(TriggerHandlerService);

  /**
   * Runs the organiser's actions for this poll, and then for each selected choice. Runs no action if the user has since
   * entered another answer, because an action may open another page.
   */
  handleAnswer({ submission: { pollId, submissionValue }, isFinal }: StoredAnswer): void {
    if (!isFinal) return;
    this.triggers.handle(POLLRESPONSE, pollId);
    if (!Array.isArray(submissionValue)) return;
    for (const choiceId of submissionValue) this.triggers.handle(CHOICEPOLLRESPONSE, choiceId);
  }
}
