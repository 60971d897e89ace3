export const PersonHeaderAction = { Email: 0, VideoCall: 1, Phone: 2, Website: 3, Chat: 4, BookMeeting: 5 } as const;
export type PersonHeaderAction = (typeof PersonHeaderAction)[keyof typeof PersonHeaderAction];

/** `false` hides an action's button. But `VideoCall` also hides the meeting button, and `BookMeeting` has no effect. */
export type PersonHeaderActions = Partial<Record<PersonHeaderAction, boolean>>;
