import type { Environment } from './environment.model';

/**
 * Settings that are read before the deployed configuration file arrives, and so have to be built in:
 * `name`, `errorReportingDsn`, the `firebase` connection and the two default tracker ids.
 */
export const buildSettings: Partial<Environment> = {};
