import { InjectionToken } from '@angular/core';

/** The browser window. Services take it from here so that a test can hand them another. */
export const WindowToken = new InjectionToken<Window>('WindowToken', { factory: () => window });
