/** An entry of the right menu, which belongs to the user. */
export interface RightSidebarItem {
  /** A Material Icons glyph. */
  icon: string;
  translateKey: string;
  /** Identifies the entry when it is tapped, and in an event's own style sheet. */
  className: string;
}

export type SidebarSide = 'left' | 'right';
