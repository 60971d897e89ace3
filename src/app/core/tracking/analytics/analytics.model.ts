import type { AnalyticsEventName } from './analytics.wire';

/** The kind and the id of an item that the user has viewed or tapped. */
export interface AnalyticsItem {
  key: string;
  value?: string;
}

export interface AnalyticsOptions {
  event: AnalyticsEventName;
  item: AnalyticsItem;
  label?: string;
}

export interface AnalyticsEventRecord {
  /** The user, the event and the items: "user(U).app(A).module(12)". */
  category: string;
  event: AnalyticsEventName;
  label?: string;
  app: string;
  username?: string;
  environmentName: string;
}

export interface PageViewRecord {
  page_path: string;
}
