import { isDevMode } from '@angular/core';
import { environment } from '@environments/environment';

// Raw text, not JSON: StorageService would throw it away as unreadable.
const KEY = 'experimental-mode';
const ON = 'on';

/** Unfinished features, which can be switched on in development builds and on the pre-production hosts only. */
export const ExperimentalModeService = {
  shouldShowExperimentalSwitch(): boolean {
    return isDevMode() || environment.preProductionHosts.includes(location.hostname);
  },

  isExperimentalModeOn(): boolean {
    return ExperimentalModeService.shouldShowExperimentalSwitch() && localStorage.getItem(KEY) === ON;
  },

  toggleExperimental(): void {
    if (localStorage.getItem(KEY) === ON) localStorage.removeItem(KEY);
    else localStorage.setItem(KEY, ON);
    location.reload();
  },
};
