import { tabRecord } from '../storage/tab-record';
import type { UserAuthInfo } from './authentication.model';

/** The login whose code has been e-mailed. A phone may close the tab while its user reads that mail on it. */
export function loginAwaitingCode(appName: string) {
  const record = tabRecord(`${appName}-login-awaiting-code`);
  return { ...record, read: () => record.read() as UserAuthInfo | undefined };
}
