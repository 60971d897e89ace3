import { isDevMode } from '@angular/core';
import { tryStorage } from '@core/device/storage/try-storage';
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
    return ExperimentalModeService.shouldShowExperimentalSwitch() && isStoredOn();
  },

  toggleExperimental(): void {
    if (isStoredOn()) localStorage.removeItem(KEY);
    else localStorage.setItem(KEY, ON);
    location.reload();
  },
};

const isStoredOn = () => tryStorage(() => localStorage.getItem(KEY)) === ON;
