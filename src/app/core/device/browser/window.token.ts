import { InjectionToken } from '@angular/core';

/** The browser window. Services inject it, so that a test can replace it. */
export const WindowToken = new InjectionToken<Window>('WindowToken', { factory: () => window });
