import type { TrackingTag } from '@core/tracking/tag-manager/tracking-tag.model';
import type { Routers } from '../../http/routers';
import { eventState } from '../../platform/event';

/** Empty until a test adds tags, so that the app doesn't contact real trackers when developers run it. */
export const trackingTagsOf = eventState((): TrackingTag[] => []);

export function registerTrackingEndpoints({ open }: Routers): void {
  open.get('/tracking-tags/', (c) => c.json(trackingTagsOf(c.var.event)));
}
