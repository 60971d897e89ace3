/** A room of the external video networking service. */
export interface RondeloRoom {
  id: number;
  name: string;
  description?: string | null;
  start?: string | null;
  end?: string | null;
  display_start: boolean;
  display_end: boolean;
  poster_image?: string | null;
  logo_image?: string | null;
  primary_colour: string;
}

/** A one-time invitation to a room. */
export interface RondeloTokenDetails {
  /** The start of the room's URL. The tenant id follows directly, without a slash in between. */
  host: string;
  tenant_id: string;
  room_id: string;
  token: string;
}
