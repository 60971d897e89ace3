import { tabStorage } from '@core/device/storage/tab-storage';

/**
 * A login that awaits a code from an e-mail. Stored, because a phone may close the tab while the user reads the e-mail.
 */
export const loginAwaitingCode = (appName: string) => tabStorage(`${appName}-login-awaiting-code`);
