import type { SessionRecord } from '@features/agenda/data/session.model';
import { StreamStatusEnum, type LiveStream } from '@features/media/live-stream/data/live-stream.model';

export type VideoStatus = 'upcoming' | 'on-now' | 'concluded';

export function embedsVideoCall(session: SessionRecord): boolean {
  return !!session.video_call && session.video_call_display === 'embedded';
}

/** Whether the page contains a player or an embedded call. */
export function hasContent(session: SessionRecord): boolean {
  const { livestream, video, zoom_meeting, zoom_webinar } = session;
  return [livestream, video, zoom_meeting, zoom_webinar].some(Boolean) || embedsVideoCall(session);
}

/**
 * In-person attendees only get a player for media that isn't shown in the room: a simulive video, or a stream's replay.
 */
export function showsPlayer(
  session: SessionRecord,
  { attending_in_person }: { attending_in_person: boolean },
): boolean {
  const { video, livestream } = session;
  return attending_in_person ? isSimulive(session) || !!livestream?.complete : !!video || !!livestream;
}

/** Whether the session's recording is broadcast from the session's start as if it were live. */
export function isSimulive(session: SessionRecord): boolean {
  return !!session.video && session.simulive_enabled;
}

/**
 * Returns the stream that the page plays. Until the stream ends, it has priority over a video, unless the video is
 * simulive.
 */
export function playedStream(session: SessionRecord): LiveStream | null {
  const { video, livestream } = session;
  return isSimulive(session) || (video && livestream?.complete) ? null : livestream;
}

/** Returns the ended stream, whose replay is available until the session's recording is ready. */
export function replayOf(session: SessionRecord): LiveStream | null {
  return session.livestream?.complete && !isSimulive(session) ? session.livestream : null;
}

export function videoStatus(session: SessionRecord, now: number): VideoStatus {
  const { video, livestream } = session;
  if (video && session.simulive_enabled) {
    const elapsed = now - Date.parse(session.start);
    if (elapsed > video.duration * 1000) return 'concluded';
    return elapsed >= 0 ? 'on-now' : 'upcoming';
  }
  if (!livestream || livestream.complete) return 'concluded';
  return livestream.status === StreamStatusEnum.Idle ? 'upcoming' : 'on-now';
}
