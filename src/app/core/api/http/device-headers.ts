export const DEVICE_HEADERS = { deviceId: 'X-PV-Device-ID', entryPoint: 'X-PV-APP-ENTRY-POINT' } as const;

/** Returns how the user opened the event: "container", the portal's name or, if opened directly, the event's name. */
export function entryPointOf<App extends string | undefined>(
  app: App,
  isInContainer: boolean,
  portal: string | undefined,
): App | string {
  return isInContainer ? 'container' : app && (portal || app);
}
