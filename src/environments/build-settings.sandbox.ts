import type { Environment } from './environment.model';

/** Only settings that must be built in. As in a deployment, the app gets all others from the configuration file. */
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
