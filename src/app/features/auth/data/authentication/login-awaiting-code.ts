import { tabRecord } from '@core/storage/tab-record';

/** The login whose code is in a mail. A phone may close the tab while its user reads that. */
export const loginAwaitingCode = (appName: string) => tabRecord(`${appName}-login-awaiting-code`);
