import type { SandboxEvent } from '../../platform/event';
import { inlinePerson, personById, type SandboxPerson } from '../../platform/people';
import { sendNotification } from '../alerts/records';

const NOTIFICATIONS = {
  invite_sent: { title: 'New meeting request', deed: 'would like to meet you', tab: 'requests' },
  invite_accepted: { title: 'Meeting accepted', deed: 'accepted your invitation', tab: 'upcoming' },
  invite_declined: { title: 'Meeting declined', deed: 'declined your invitation', tab: 'upcoming' },
  meeting_updated: { title: 'Meeting amended', deed: 'changed a meeting with you', tab: 'upcoming' },
  meeting_cancelled: { title: 'Meeting cancelled', deed: 'cancelled a meeting with you', tab: 'upcoming' },
};

/** Sends a realtime message and a notification to all of the people except the sender. */
export function sendMeetingNotification(
  event: SandboxEvent,
  sender: SandboxPerson,
  personIds: Iterable<number>,
  type: keyof typeof NOTIFICATIONS,
): void {
  const { title, deed, tab } = NOTIFICATIONS[type];
  for (const id of [...personIds].filter((id) => id !== sender.id)) {
    const receiver = personById(event, id);
    event.publishTo(receiver, type, {
      event_type: type,
      sender: inlinePerson(sender),
      receiver: inlinePerson(receiver),
    });
    sendNotification(event, receiver, {
      title,
      text: `${sender.first_name} ${sender.last_name} ${deed}.`,
      event_type: `pvbookings_${type}`,
      deeplink: `/${event.name}/user/meetings?initialTab=${tab}`,
    });
  }
}
