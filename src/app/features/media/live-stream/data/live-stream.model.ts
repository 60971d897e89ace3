import type { WireValue } from '@core/api/models/api-models';

export const StreamStatusEnum = { Active: 'active', Idle: 'idle' } as const;

export interface LiveStream {
  id: number;
  title: string;
  /** HTML. */
  description: string;
  status: WireValue<typeof StreamStatusEnum>;
  /** Set if the broadcast has ended, and only its replay is available. */
  complete: boolean;
  /** If set, the player uses this URL, without playback tokens. */
  stream_url: string | null;
  ultra_low_latency: boolean;
  poster: string | null;
  start: string;
  agenda_session: { id: number } | null;
}

export interface LiveStreamModuleSettings {
  module: number;
  /** The ids of the module's streams, in the order to show them. */
  streams: number[];
}
