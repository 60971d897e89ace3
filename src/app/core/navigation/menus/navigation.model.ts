/** An entry of the user's own menu, on the right. */
export interface RightSidebarItem {
  /** A Material Icons glyph. */
  icon: string;
  translateKey: string;
  /**
   * Identifies the entry when the user taps it. Also part of the entry's CSS classes, which organisers may use in their
   * style sheets.
   */
  className: string;
}

export type SidebarSide = 'left' | 'right';
