export const PersonHeaderAction = { Email: 0, VideoCall: 1, Phone: 2, Website: 3, Chat: 4, BookMeeting: 5 } as const;
export type PersonHeaderAction = (typeof PersonHeaderAction)[keyof typeof PersonHeaderAction];

/** Only false switches a button off. The meeting button follows `VideoCall`; none follows `BookMeeting`. */
export type PersonHeaderActions = Partial<Record<PersonHeaderAction, boolean>>;
