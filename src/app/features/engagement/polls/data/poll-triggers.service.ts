import { inject, Service } from '@angular/core';
import { TriggerHandlerService } from '@core/event-triggers/trigger-handler.service';
import { ObserverModel } from '@core/models/api-models';
import type { PollSubmission } from './poll.model';

const { POLLRESPONSE, CHOICEPOLLRESPONSE } = ObserverModel.EventTypeEnum;

@Service()
export class PollTriggersService {
  private readonly triggers = inject(TriggerHandlerService);

  /** Runs what the organiser tied to this poll, and then to each chosen choice. */
  handleAnswer({ pollId, submissionValue }: PollSubmission): void {
    this.triggers.handle(POLLRESPONSE, pollId);
    if (!Array.isArray(submissionValue)) return;
    for (const choiceId of submissionValue) this.triggers.handle(CHOICEPOLLRESPONSE, choiceId);
  }
}
