export interface PopoverMenuItem {
  /** A translation key. */
  label: string;
  /** A glyph before the label. */
  icon?: string;
  action: () => void;
  hidden?: boolean;
}
