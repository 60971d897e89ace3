import { version as release } from '../../package.json';

export const version = { version: release };
