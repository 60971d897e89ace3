import type { AlertRecord, NotificationRecord } from '@core/api/models/alert.model';
import { escapeMarkup } from '../../http/outside-page';
import { CAST } from '../../platform/cast';
import { eventState, type SandboxEvent } from '../../platform/event';
import { MODULE_IDS } from '../../platform/module-ids';
import { PEOPLE_GROUPS, peopleOf } from '../../platform/people';
import { cycle } from '../../platform/random';
import { POLL_GROUP_IDS } from '../polls/questions';

interface Person {
  id: number;
  peoplegroups: number[];
}

export interface InboxEntry extends NotificationRecord {
  /** The URL that a tap on the notification opens. Only the `deeplink` endpoint returns this URL. */
  deeplink: string;
}

type AlertFields = Pick<AlertRecord, 'title' | 'description_short'> & Partial<AlertRecord>;

function makeAlert(event: SandboxEvent, fields: AlertFields): AlertRecord {
  return {
    id: fields.id ?? event.nextId(),
    description: fields.description_short,
    description_rich: `<p>${escapeMarkup(fields.description_short)}</p>`,
    alert_type: 'notify',
    groups: Object.values(PEOPLE_GROUPS).map(String),
    start: event.now(),
    archived: false,
    embedded_survey_id: null,
    mandatory_completion: false,
    deeplink_url: '',
    cta_button_text: '',
    ...fields,
  };
}

/** Returns a link that opens a module, for an alert's `deeplink_url`. */
export function moduleLink(event: SandboxEvent, moduleId: number): string {
  return `${event.platform.origin}/open-module?targetAppUrl=${event.name}&id=${moduleId}`;
}

/** Alerts that were sent before the sandbox started, and that all people have read. */
const earlierAlertsOf = eventState((event) => [
  makeAlert(event, {
    id: 3,
    title: 'Bring your badge to the rooftop reception',
    description_short: 'Doors open at 18:00 tonight. The lifts by the cloakroom go straight up.',
    start: event.inMinutes(-45),
  }),
  makeAlert(event, {
    id: 2,
    title: "Today's programme is final",
    description_short: 'Two workshops have moved to larger rooms. Check yours before you set off.',
    alert_type: 'persistent',
    start: event.inMinutes(-150),
    cta_button_text: 'Open the agenda',
    deeplink_url: moduleLink(event, MODULE_IDS.agenda),
  }),
  makeAlert(event, {
    id: 4,
    title: 'Choose your course for the closing dinner',
    description_short: 'The kitchen needs to know by this evening.',
    alert_type: 'popup',
    start: event.at(-1, '16:30'),
    embedded_survey_id: POLL_GROUP_IDS.dinner,
  }),
  makeAlert(event, {
    id: 1,
    title: 'Welcome to the summit',
    description_short: 'Registration is in the atrium, and coffee is served all day on level 1.',
    alert_type: 'popup',
    start: event.at(-1, '08:00'),
  }),
]);

const inboxesOf = eventState(() => new Map<number, InboxEntry[]>());

function alertEntry(event: SandboxEvent, alert: AlertRecord, read: boolean): InboxEntry {
  return {
    id: event.nextId(),
    read,
    archived: false,
    created: alert.start,
    alert: { ...alert, read },
    message: `<h2>${escapeMarkup(alert.title)}</h2>${alert.description_rich}`,
    event_type: 'appalert_sent',
    custom_deeplink: null,
    deeplink: `/${event.name}/user/alerts`,
  };
}

function seedInbox(event: SandboxEvent, person: { id: number }): InboxEntry[] {
  const alerts = earlierAlertsOf(event);
  // Give long inboxes only to the people in `CAST`, because `sendAlert` creates an inbox for each of the large event's
  // 10,000 people.
  const length = event.isLarge && person.id <= CAST.priya.id ? 2000 : alerts.length;
  return Array.from({ length }, (_, index) => {
    const alert = cycle(alerts, index);
    const repeat = index < alerts.length ? {} : { id: event.nextId(), start: event.inMinutes(-2880 - 10 * index) };
    return alertEntry(event, { ...alert, ...repeat }, true);
  });
}

/** Returns a person's notifications and alerts, newest first. */
export function inboxOf(event: SandboxEvent, person: { id: number }): InboxEntry[] {
  const inboxes = inboxesOf(event);
  const inbox = inboxes.get(person.id) ?? seedInbox(event, person);
  inboxes.set(person.id, inbox);
  return inbox;
}

/**
 * Sends an alert, as an organiser does. Only people in the alert's groups get it in their inbox. But everybody gets the
 * realtime message, which the app must ignore for people in other groups.
 */
export function sendAlert(event: SandboxEvent, fields: AlertFields): AlertRecord {
  const alert = makeAlert(event, fields);
  const isRecipient = ({ peoplegroups }: Person) =>
    peoplegroups.some((id) => alert.groups.map(String).includes(String(id)));
  for (const person of peopleOf(event)) {
    if (isRecipient(person)) inboxOf(event, person).unshift(alertEntry(event, alert, false));
    event.publishTo(person, 'appalert.sent', alert);
  }
  return alert;
}

/** Adds a notification to a person's inbox, and sends it to their devices. */
export function sendNotification(
  event: SandboxEvent,
  person: { id: number },
  { title, text, ...fields }: { title: string; text: string; deeplink: string } & Partial<InboxEntry>,
): InboxEntry {
  const entry: InboxEntry = {
    id: event.nextId(),
    read: false,
    archived: false,
    created: event.now(),
    alert: null,
    message: `<h2>${escapeMarkup(title)}</h2><p>${escapeMarkup(text)}</p>`,
    event_type: 'general',
    custom_deeplink: null,
    ...fields,
  };
  inboxOf(event, person).unshift(entry);
  event.publishTo(person, 'notification_created', toNotificationRecord(entry));
  return entry;
}

export function toNotificationRecord({ deeplink, ...record }: InboxEntry): NotificationRecord {
  return record;
}
