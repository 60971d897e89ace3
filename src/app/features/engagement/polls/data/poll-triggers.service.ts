import { inject, Service } from '@angular/core';
import { ObserverModel } from '@core/api/models/api-models';
import { TriggerHandlerService } from '@core/navigation/event-triggers/trigger-handler.service';
import type { StoredAnswer } from './poll.model';

const { POLLRESPONSE, CHOICEPOLLRESPONSE } = ObserverModel.EventTypeEnum;

@Service()
export class PollTriggersService {
  private readonly triggers = inject(TriggerHandlerService);

  /**
   * Runs the actions that the organiser has tied to this poll, and then those of each chosen answer. None follows from an
   * answer that its user is about to change: it may lead them to another page.
   */
  handleAnswer({ submission: { pollId, submissionValue }, isFinal }: StoredAnswer): void {
    if (!isFinal) return;
    this.triggers.handle(POLLRESPONSE, pollId);
    if (!Array.isArray(submissionValue)) return;
    for (const choiceId of submissionValue) this.triggers.handle(CHOICEPOLLRESPONSE, choiceId);
  }
}
