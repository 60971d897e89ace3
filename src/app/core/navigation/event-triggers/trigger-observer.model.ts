import type { ObserverModel, WireValue } from '@core/api/models/api-models';

export type TriggerEventType = WireValue<typeof ObserverModel.EventTypeEnum>;

/** Defines which of the organiser's actions run when the user does something, such as responding to a poll. */
export interface TriggerObserver {
  id: number;
  event_type: TriggerEventType;
  /** The id of the poll or choice, as a string. Empty if the trigger is the upload of a profile picture. */
  value: string;
  /** Ids of `AppAction` records. */
  actions: number[];
}
