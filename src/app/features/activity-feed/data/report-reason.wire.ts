export const ReportReasonEnum = {
  SexuallyInappropriate: 'SEXUALLY_INAPPROPRIATE',
  Fake: 'FAKE_NEWS',
  Violent: 'VIOLENT',
  Misleading: 'MISLEADING',
  Spam: 'SPAM',
  NotSure: 'NOT_SURE',
} as const;

export type ReportReason = (typeof ReportReasonEnum)[keyof typeof ReportReasonEnum];
