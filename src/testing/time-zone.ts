import type {} from '@vitest/browser-playwright';
import { cdp } from 'vitest/browser';

/** Moves the browser there, or back to where the machine is. */
export async function setTimeZone(timezoneId = ''): Promise<void> {
  await cdp().send('Emulation.setTimezoneOverride', { timezoneId });
}
