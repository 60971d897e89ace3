import type { Environment } from './environment.model';

/**
 * Settings that the app reads before it has loaded the configuration file, so they must be built in: `name`,
 * `errorReportingDsn`, the `firebase` connection, the ids of the two default trackers, and `PWA_ENABLED`.
 */
export const buildSettings: Partial<Environment> = {};
