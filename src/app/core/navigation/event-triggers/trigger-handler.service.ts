import { inject, Service } from '@angular/core';
import { ActionHandlerService } from '../organiser-actions/action-handler.service';
import { ActionsUtilityService } from './actions-utility.service';
import { ObserversUtilityService } from './observers-utility.service';
import type { TriggerEventType } from './trigger-observer.model';

@Service()
export class TriggerHandlerService {
  private readonly actionHandler = inject(ActionHandlerService);
  private readonly actions = inject(ActionsUtilityService);
  private readonly observers = inject(ObserversUtilityService);

  /**
   * Runs the actions that the organiser has attached to this trigger, each action once. Does nothing until the actions
   * and observers have been fetched.
   */
  handle(eventType: TriggerEventType, value: string | number): void {
    const actionIds = this.observers
      .getObservers()
      .filter((observer) => observer.event_type === eventType && observer.value === String(value))
      .flatMap((observer) => observer.actions);
    void this.actionHandler.handleActions(this.actions.getActions().filter(({ id }) => actionIds.includes(id)));
  }
}
