/** One event that a portal lists. */
export interface PortalApp {
  /** The entry's id within the portal module, not the event's. */
  id: number;
  module: number;
  /** Url name of the child event. */
  related_app: string;
  app_name: string;
  list_icon?: string | null;
  banner?: string | null;
  featured: boolean;
  start: string;
  end: string;
  /** Despite its name: true opens the info page first, false enters the child at once. */
  hide_description?: boolean;
  address?: string | null;
  /** HTML. */
  description?: string | null;
  registration_link?: string | null;
}

export interface PortalModuleSettings {
  id: number;
}

/** The way back from a child event to the portal it was entered from. */
export interface PortalConfig {
  /** Url name of the child. */
  target: string;
  /** Url name of the parent. */
  portal: string;
  portal_name: string;
  /** The parent's push user id, which the child reuses. */
  oneSignalUserId?: string | null;
}
