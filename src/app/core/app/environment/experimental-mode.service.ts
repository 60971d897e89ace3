import { isDevMode } from '@angular/core';
import { tryStorage } from '@core/device/storage/try-storage';
import { environment } from '@environments/environment';

// The mode is stored as plain text. Don't read it with `StorageService`, which expects JSON, and would remove the
// entry.
const KEY = 'experimental-mode';
const ON = 'on';

/** Switches unfinished features on and off, only in development builds and on pre-production hosts. */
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
