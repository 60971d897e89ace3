import type { LiveStream } from '@features/media/live-stream/data/live-stream.model';
import { eventState, type SandboxEvent } from '../../platform/event';
import { pictures } from '../../platform/pictures';

const livePlaybackIdOf = (event: SandboxEvent, streamId: number) => `live-${event.name}-${streamId}`;

/** Returns the playback id of the live stream or, once the stream is complete, of its replay. */
export const playbackIdOf = (event: SandboxEvent, { id, complete }: LiveStream) =>
  complete ? `replay-${event.name}-${id}` : livePlaybackIdOf(event, id);

export const captionedStreamsOf = eventState(() => new Set<number>());

/**
 * The streams of a current, a future and a past session, and a stream without a session. Only the stream without a
 * session plays without playback tokens. Sessions contain these objects, not copies, so changing a stream also changes
 * its session.
 */
export const liveStreamsOf = eventState((event) => {
  const stream = (
    id: number,
    sessionId: number,
    fields: Pick<LiveStream, 'title' | 'start'> & Partial<LiveStream>,
  ): LiveStream => ({
    id,
    description: '',
    status: 'idle',
    complete: false,
    stream_url: null,
    ultra_low_latency: false,
    poster: pictures(event).scene(sessionId),
    agenda_session: { id: sessionId },
    ...fields,
  });
  return [
    stream(1, 203, {
      title: 'Streets for people',
      description: '<p>Live from Harbour Hall: how three capitals took back their centres.</p>',
      start: event.at(0, '10:00'),
      status: 'active',
    }),
    stream(2, 206, {
      title: 'Open data, closed doors',
      description: '<p>A panel on what a city may measure, and who gets to look.</p>',
      start: event.at(0, '11:30'),
    }),
    stream(3, 102, {
      title: 'The century of the city',
      description: '<p>Watch the opening keynote again.</p>',
      start: event.at(-1, '09:30'),
      complete: true,
    }),
    stream(4, 0, {
      title: 'The expo floor studio',
      description: '<p>Interviews with speakers as they come off stage, all day long.</p>',
      start: event.at(0, '09:00'),
      status: 'active',
      stream_url: `${event.platform.apiOrigin}/streams/${livePlaybackIdOf(event, 4)}.m3u8`,
      agenda_session: null,
    }),
  ];
});
