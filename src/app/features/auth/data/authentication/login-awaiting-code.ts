import { tabStorage } from '@core/device/storage/tab-storage';

/** The login whose code is in a mail. A phone may close the tab while its user reads that. */
export const loginAwaitingCode = (appName: string) => tabStorage(`${appName}-login-awaiting-code`);
