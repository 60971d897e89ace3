import type { SessionRecord } from '@features/agenda/data/session.model';
import type { SandboxEvent } from '../../platform/event';
import { inlinePerson, personById } from '../../platform/people';
import { bannerAdsOf } from '../banner-ads/records';
import { liveStreamsOf } from '../live-streams/records';
import { videosOf } from '../videos/records';

/** Returns the fields that only the session's page shows, such as the stream, the video and the video call. */
export function sessionMedia(event: SandboxEvent, sessionId: number): Partial<SessionRecord> {
  const [video = null] = videosOf(event);
  const people = (...ids: number[]) => ids.map((id) => inlinePerson(personById(event, id)));
  const extras: Record<number, Partial<SessionRecord>> = {
    202: { video },
    203: {
      description: `<p>Paris, Ljubljana and Bogotá each closed their busiest streets to through traffic, and each was told
        that it could not be done. The people who led the work compare what happened to trade, air quality and public
        opinion.</p><p>You will leave with:</p><ul><li>a plan for a trial that takes one weekend</li>
        <li>the five measurements that won over the doubters</li><li>the mistakes that all three would rather not
        repeat</li></ul>`,
      participant_groups: [{ title: 'Moderator', people: people(3) }],
    },
    206: { sponsor_banner_image: bannerAdsOf(event).at(-1)?.image ?? null },
    207: { zoom_webinar: 1 },
    208: { rondelo_room: 1 },
    209: { video, simulive_enabled: true },
    211: { video_call: 2, video_call_display: 'new_tab' },
    213: { video_call: 1, video_call_display: 'embedded' },
    304: { zoom_meeting: 1 },
  };
  const livestream = liveStreamsOf(event).find(({ agenda_session }) => agenda_session?.id === sessionId) ?? null;
  return { livestream, ...extras[sessionId] };
}
