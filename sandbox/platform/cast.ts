/** Everybody in the sandbox logs in with this. */
export const PASSWORD = 'Horizon-2026!';

/** Opens every event that asks for a passcode. */
export const PASSCODE = 'Harbour Week 26';

export interface CastMember {
  id: number;
  email: string;
  name: string;
}

/** The attendees that every event has, for trying the app as more than one person. */
export const CAST = {
  maya: { id: 1, email: 'maya@example.com', name: 'Maya Okafor' },
  tom: { id: 2, email: 'tom@example.com', name: 'Tom Lindqvist' },
  priya: { id: 3, email: 'priya@example.com', name: 'Priya Raman' },
} satisfies Record<string, CastMember>;
