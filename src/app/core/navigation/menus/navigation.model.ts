/** An entry of the user's own menu, on the right. */
export interface RightSidebarItem {
  /** A Material Icons glyph. */
  icon: string;
  translateKey: string;
  /** Identifies the entry when it is tapped, and in an event's own style sheet. */
  className: string;
}

export type SidebarSide = 'left' | 'right';
