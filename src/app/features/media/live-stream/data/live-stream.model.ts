export interface LiveStream {
  id: number;
  title: string;
  /** HTML. */
  description: string;
  status: 'active' | 'idle';
  /** The broadcast is over; what remains is a replay. */
  complete: boolean;
  /** When set, it is played as it is, without playback tokens. */
  stream_url: string | null;
  ultra_low_latency: boolean;
  poster: string | null;
  start: string;
  agenda_session: { id: number } | null;
}
