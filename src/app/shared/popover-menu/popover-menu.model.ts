export interface PopoverMenuItem {
  /** A translation key. */
  label: string;
  action: () => void;
  hidden?: boolean;
}
