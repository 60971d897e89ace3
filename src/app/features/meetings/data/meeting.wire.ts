export const MeetingCategoryEnum = {
  Upcoming: 'UPCOMING',
  Sent: 'SENT',
  Completed: 'COMPLETED',
  Received: 'RECEIVED',
} as const;

export const MeetingResponseEnum = {
  Received: 'RECEIVED',
  Accepted: 'ACCEPTED',
  Rejected: 'REJECTED',
  Tentative: 'TENTATIVE',
} as const;

export const MeetingTypeEnum = {
  Virtual: 'virtual_only',
  Physical: 'physical_only',
  Both: 'virtual_and_physical',
} as const;

/** `VavurIdizovis` is a networking room, `VideoBreakOut` a video call. */
export const VirtualPlatformEnum = { VavurIdizovis: 'SS', VideoBreakOut: 'VBO' } as const;

export const MeetingKindEnum = {
  Group: 'GROUP',
  DelegateToExhibitor: 'DELEGATE_EXHIBITORS',
  DelegateToDelegate: 'DELEGATE_TO_DELEGATE',
} as const;

/** The values of the page's `initialTab` query parameter. */
export const MeetingBookingTabEnum = {
  Upcoming: 'upcoming',
  Completed: 'completed',
  Requests: 'requests',
  Availability: 'availability',
} as const;
