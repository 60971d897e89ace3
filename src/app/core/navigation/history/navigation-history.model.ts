export interface NavigationHistoryItem {
  /** The whole URL, query and fragment included. */
  name: string;
  /** Always empty, because the root route has no parameters. */
  params: Record<string, string>;
  data: Record<string, never>;
}
