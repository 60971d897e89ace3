import type { AnalyticsEventName } from './analytics.wire';

/** The kind of thing viewed or tapped, and its identity. */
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
  /** Who, where and what: "user(U).app(A).module(12)". */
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
