/** The password of all people in the sandbox. */
export const PASSWORD = 'Horizon-2026!';

/** The passcode of all events that require one. */
export const PASSCODE = 'Harbour Week 26';

export interface CastMember {
  id: number;
  email: string;
  name: string;
}

/** Attendees of every event, to try the app as different people. */
export const CAST = {
  maya: { id: 1, email: 'maya@example.com', name: 'Maya Okafor' },
  tom: { id: 2, email: 'tom@example.com', name: 'Tom Lindqvist' },
  priya: { id: 3, email: 'priya@example.com', name: 'Priya Raman' },
} satisfies Record<string, CastMember>;
