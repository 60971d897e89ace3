export const PersonHeaderAction = { Email: 0, VideoCall: 1, Phone: 2, Website: 3, Chat: 4, BookMeeting: 5 } as const;
export type PersonHeaderAction = (typeof PersonHeaderAction)[keyof typeof PersonHeaderAction];

/** A button is left out only if its value is `false`. The meeting's goes by `VideoCall`, and none by `BookMeeting`. */
export type PersonHeaderActions = Partial<Record<PersonHeaderAction, boolean>>;
