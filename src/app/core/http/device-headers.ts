export const DEVICE_HEADERS = { deviceId: 'X-PV-Device-ID', entryPoint: 'X-PV-APP-ENTRY-POINT' } as const;

/** Where the user came in: by the container, by a portal or at the event itself. */
export function entryPointOf<App extends string | undefined>(
  app: App,
  isInContainer: boolean,
  portal: string | undefined,
): App | string {
  return isInContainer ? 'container' : app && (portal || app);
}
