import type {} from '@vitest/browser-playwright';
import { cdp } from 'vitest/browser';

/** Sets the browser's time zone, or by default resets it to that of the machine. */
export async function setTimeZone(timezoneId = ''): Promise<void> {
  await cdp().send('Emulation.setTimezoneOverride', { timezoneId });
}
