export interface Video {
  id: number;
  title: string;
  short_description: string;
  /** The preferred preview image. The fallback is `thumbnail`. */
  poster: string | null;
  thumbnail: string | null;
  /** Seconds. */
  duration: number;
  view_count: number;
  like_count: number;
  liked: boolean;
  featured: boolean;
}

export interface PlaybackId {
  playback_id: string;
}

/** The credentials that the player needs for a recording or a live stream. */
export interface PlaybackTokens {
  playback_id: string;
  playback_token: string;
  thumbnail_token: string;
  storyboard_token: string;
}

export const StreamTypeEnum = { Live: 'live', LowLatencyLive: 'll-live', OnDemand: 'on-demand' } as const;

export type StreamType = (typeof StreamTypeEnum)[keyof typeof StreamTypeEnum];
