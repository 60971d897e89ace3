import { Service } from '@angular/core';
import type { AnalyticsOptions } from './analytics.model';
import { AnalyticsEvent } from './analytics.wire';

@Service()
export class AnalyticsOptionsService {
  viewPage(key: string, value: string | number, label?: string): AnalyticsOptions {
    return { event: AnalyticsEvent.View, item: { key, value: String(value) }, label };
  }

  clickItem(key: string, value: string | number, label?: string): AnalyticsOptions {
    return { event: AnalyticsEvent.Click, item: { key, value: String(value) }, label };
  }
}
