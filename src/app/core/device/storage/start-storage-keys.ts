/** The storage keys of the records that the first requests of a visit depend on, besides the login. */
export const START_STORAGE_KEYS = {
  apiUrl: (app: string) => `${app}-api-url`,
  container: 'pv-container-new',
  deviceId: 'device-id',
  firstRequests: (app: string, moduleId: number) => `${app}-first-requests-${moduleId}`,
  /** The module that the event's own URL (`/{app}`) last opened. */
  home: (app: string) => `${app}-home`,
  isOpenToAll: (app: string) => `${app}-open-to-all`,
  language: (app: string) => `language-${app}`,
  portal: (app: string) => `${app}-portal-config`,
};
