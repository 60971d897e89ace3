import type { WireValue } from '@core/api/models/api-models';
import type { SessionRecord } from '../../data/session.model';

export const NowNextItemTypeEnum = {
  Session: 'session',
  ManagedAgenda: 'managed_agenda',
  Meeting: 'meeting',
  PersonalAgenda: 'personal_agenda',
} as const;

/** One entry of the user's schedule: it has either a `session` or a `meeting_id`. */
export interface ScheduledItem {
  type: WireValue<typeof NowNextItemTypeEnum>;
  start: string;
  end: string;
  title: string | null;
  session?: ScheduledSession | null;
  meeting_id?: number | null;
}

export interface ScheduledSession extends SessionRecord {
  /** The id of the agenda module that holds the session. */
  module_id: number;
}
