export interface NavigationHistoryItem {
  /** The whole URL, query and fragment included. */
  name: string;
  /** The parameters of the root route, which has none. */
  params: Record<string, string>;
  data: Record<string, never>;
}
