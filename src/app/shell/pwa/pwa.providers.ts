import type { EnvironmentProviders } from '@angular/core';
import { provideServiceWorker, SwRegistrationOptions } from '@angular/service-worker';
import { environment } from '@environments/environment';

class Registration extends SwRegistrationOptions {
  override enabled = environment.PWA_ENABLED;
  override registrationStrategy = 'registerWhenStable:30000';
}

/**
 * Registers the service worker once the app is stable, or after 30 seconds at the latest. The worker's caching rules
 * are in ngsw-config.json.
 */
export function providePwa(): EnvironmentProviders {
  return provideServiceWorker('ngsw-worker.js', new Registration());
}
