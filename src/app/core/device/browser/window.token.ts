import { InjectionToken } from '@angular/core';

export const WindowToken = new InjectionToken<Window>('WindowToken', { factory: () => window });
