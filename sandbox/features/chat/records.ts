import type { ChatMessage, ChatRecord } from '@features/chat/data/chat.model';
import { CAST } from '../../platform/cast';
import { eventState, type SandboxEvent } from '../../platform/event';
import { inlinePerson, peopleOf, personById } from '../../platform/people';
import { cycle } from '../../platform/random';
import { sendNotification } from '../alerts/records';

export interface StoredChat {
  id: number;
  peers: number[];
  messages: ChatMessage[];
}

export const CHAT_IDS = { mayaAndTom: 1, mayaAndPriya: 2, priyaAndTom: 3 } as const;

type Line = [sender: number, minutesAgo: number, text: string];

const maya = CAST.maya.id;
const tom = CAST.tom.id;
const priya = CAST.priya.id;
const MINUTES_SINCE_YESTERDAY = 20 * 60;

// prettier-ignore
const CONVERSATIONS: [peers: number[], ...lines: Line[]][] = [
  [[maya, tom],
    [tom, MINUTES_SINCE_YESTERDAY, 'Good to meet you at the flood walk. I found the rain garden study that I mentioned.'],
    [tom, MINUTES_SINCE_YESTERDAY - 1, 'https://veloway.example/rain-gardens'],
    [maya, MINUTES_SINCE_YESTERDAY - 3, 'Thank you! We are costing something very like it for two school streets.'],
    [tom, 42, 'Are you going to the timber session later?'],
    [maya, 40, 'Yes, Canal Studio at 11:45. Shall I save you a seat?'],
    [tom, 39, 'Please do. Coffee is on me afterwards ☕'],
  ],
  [[maya, priya],
    [priya, 130, 'Could I quote your figures on school streets in my talk tomorrow?'],
    [maya, 126, 'Of course. I will send you the 2025 counts tonight.'],
  ],
  [[priya, tom], [tom, 12, 'The projector in the Boatshed only takes HDMI, so bring an adapter.']],
  [[maya, 4],
    [maya, MINUTES_SINCE_YESTERDAY + 95, 'I loved your opening talk. Will the slides be shared?'],
    [4, MINUTES_SINCE_YESTERDAY + 60, 'That is kind! They are under Documents now.'],
  ],
  [[maya, 29], [29, MINUTES_SINCE_YESTERDAY + 180, 'Come by our stand for a test ride on the new cargo bike.']],
  [[maya, 46],
    [46, MINUTES_SINCE_YESTERDAY + 260, 'A few of us from Glasgow are meeting for lunch by the canal. Join us?'],
    [maya, MINUTES_SINCE_YESTERDAY + 255, 'On my way.'],
  ],
];

function seedChat(event: SandboxEvent, id: number, peers: number[], lines: Line[]): StoredChat {
  // Both people in a chat have read all seeded messages, except that Priya hasn't read Tom's message.
  const read_by = id === CHAT_IDS.priyaAndTom ? [tom] : peers;
  const messages = lines.map(([sender, minutesAgo, text]) => {
    return { id: event.nextId(), chat: id, sender, text, created: event.inMinutes(-minutesAgo), read_by: [...read_by] };
  });
  return { id, peers, messages };
}

export const chatsOf = eventState((event): StoredChat[] => {
  const chats = CONVERSATIONS.map(([peers, ...lines], index) => seedChat(event, index + 1, peers, lines));
  if (!event.isLarge) return chats;

  const texts = CONVERSATIONS.flatMap(([, ...lines]) => lines.map(([, , text]) => text));
  for (let id = 100; id < 300; id++) {
    const length = id === 100 ? 1000 : 4;
    const line = (index: number): Line => [index % 2 ? maya : id, id + 2 * (length - index), cycle(texts, id + index)];
    chats.push(
      seedChat(
        event,
        id,
        [maya, id],
        Array.from({ length }, (_, index) => line(index)),
      ),
    );
  }
  return chats;
});

export function toChatRecord(event: SandboxEvent, { id, peers, messages }: StoredChat): ChatRecord {
  const people = peopleOf(event).filter((person) => peers.includes(person.id));
  return { id, peers: people.map(inlinePerson), r_last_message: messages.at(-1) ?? null };
}

/** Stores a message and sends it to the devices of both people in the chat. Also notifies the receiver. */
export function sendChatMessage(
  event: SandboxEvent,
  chat: StoredChat,
  sender: { id: number },
  text: string,
): ChatMessage {
  const message = {
    id: event.nextId(),
    chat: chat.id,
    sender: sender.id,
    text,
    created: event.now(),
    read_by: [sender.id],
  };
  chat.messages.push(message);
  const { first_name, last_name } = personById(event, sender.id);
  for (const id of chat.peers) {
    event.publishTo({ id }, 'chatmessage.create', message);
    if (id === sender.id) continue;
    sendNotification(
      event,
      { id },
      {
        title: `New message from ${first_name} ${last_name}`,
        text,
        event_type: 'chatmessage_sent',
        deeplink: `/${event.name}/chat/${chat.id}`,
      },
    );
  }
  return message;
}
