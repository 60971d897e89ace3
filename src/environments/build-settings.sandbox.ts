import type { Environment } from './environment.model';

/** Everything else reaches the app as it does in a deployment: through the configuration file. */
export const buildSettings: Partial<Environment> = {
  name: 'pelvaro-sandbox',
  firebase: {
    apiKey: 'pelvaro-sandbox',
    projectId: 'pelvaro-sandbox',
    databaseURL: `${location.origin}?ns=pelvaro-sandbox`,
    refreshInterval: 60_000,
    emulator: { host: location.hostname, port: Number(location.port) },
  },
};
