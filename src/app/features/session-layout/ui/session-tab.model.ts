import type { WireValue } from '@core/api/models/api-models';

export const SessionTabEnum = {
  Content: 'Content',
  Chat: 'Chat',
  Qanda: 'Q&A',
  Polls: 'Polls',
  Feedback: 'Feedback',
  Notes: 'Notes',
} as const;

export type SessionTab = WireValue<typeof SessionTabEnum>;
