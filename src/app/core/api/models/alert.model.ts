import type { AlertTypeEnum, WireValue } from './api-models';

/** An organiser's message to groups of people. */
export interface AlertRecord {
  id: number;
  title: string;
  description_short: string;
  description: string;
  /** HTML. */
  description_rich: string;
  alert_type: WireValue<typeof AlertTypeEnum>;
  /** Ids of people groups. In realtime messages they can be numbers. */
  groups: (string | number)[];
  start: string;
  read?: boolean;
  archived: boolean;
  embedded_survey_id: number | null;
  mandatory_completion: boolean;
  deeplink_url: string;
  cta_button_text: string;
}

/** One entry of a person's inbox. */
export interface NotificationRecord {
  id: number;
  read: boolean;
  archived: boolean;
  created: string;
  alert: AlertRecord | null;
  /** HTML. The first `h2` is the title, and each `p` is one line. */
  message: string;
  event_type: string;
  /** A path inside the app, with an optional query. */
  custom_deeplink: string | null;
}
