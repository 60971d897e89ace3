import type { TrackingTag } from '@core/tracking/tag-manager/tracking-tag.model';
import type { Routers } from '../../http/routers';
import { eventState } from '../../platform/event';

/** Empty until a journey adds tags, so that developers don't contact real trackers. */
export const trackingTagsOf = eventState((): TrackingTag[] => []);

export function trackingEndpoints({ open }: Routers): void {
  open.get('/tracking-tags/', (c) => c.json(trackingTagsOf(c.var.event)));
}
