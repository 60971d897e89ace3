import type { TrackingTag } from '@core/tracking/tag-manager/tracking-tag.model';
import type { Routers } from '../../http/routers';
import { eventState } from '../../platform/event';

/** No event has any until a journey adds them: trying the sandbox must not contact a real tracker. */
export const trackingTagsOf = eventState((): TrackingTag[] => []);

export function trackingEndpoints({ open }: Routers): void {
  open.get('/tracking-tags/', (c) => c.json(trackingTagsOf(c.var.event)));
}
