export interface PopoverMenuItem {
  /** A translation key. */
  label: string;
  /** The name of an icon before the label. */
  icon?: string;
  action: () => void;
  hidden?: boolean;
}
