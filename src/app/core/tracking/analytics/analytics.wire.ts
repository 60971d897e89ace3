export const AnalyticsEvent = { Click: 'CLICK', View: 'VIEW', EnterLoggedInUser: 'ENTER_LOGGEDIN_USER' } as const;

export type AnalyticsEventName = (typeof AnalyticsEvent)[keyof typeof AnalyticsEvent];
