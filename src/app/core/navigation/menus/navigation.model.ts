/** An entry of the user's own menu. */
export interface RightSidebarItem {
  /** A Material Icons glyph. */
  icon: string;
  translateKey: string;
  /** Names the entry, for its tap and for an event's own style sheet. */
  className: string;
}

export type SidebarSide = 'left' | 'right';
