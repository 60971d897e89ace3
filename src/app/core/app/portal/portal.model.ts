/** One event that a portal lists. */
export interface PortalApp {
  /** The id of this entry in the portal module, not the id of the event. */
  id: number;
  module: number;
  /** The child event's name in URLs. */
  related_app: string;
  app_name: string;
  list_icon?: string | null;
  banner?: string | null;
  featured: boolean;
  start: string;
  end: string;
  /** Despite its name, `true` first opens a page with the description. `false` opens the child event immediately. */
  hide_description?: boolean;
  address?: string | null;
  /** HTML. */
  description?: string | null;
  registration_link?: string | null;
}

export interface PortalModuleSettings {
  id: number;
}

/** The portal from which a child event was opened, so that the user can return there. */
export interface PortalConfig {
  /** The child event's name in URLs. */
  target: string;
  /** The portal's name in URLs. */
  portal: string;
  portal_name: string;
  /** The portal's push user id, which the child event reuses. */
  oneSignalUserId?: string | null;
}
