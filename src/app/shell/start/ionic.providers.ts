import { provideAppInitializer, type EnvironmentProviders } from '@angular/core';
import { initialize } from '@ionic/core/components';

/**
 * Sets Ionic up without `provideIonicAngular`, which would add the modal and popover components, and Angular's forms,
 * to the first download. `OverlayService` loads these components on first use.
 */
export function provideIonicCore(): EnvironmentProviders {
  return provideAppInitializer(() => {
    // Without this class, Ionic's styles hide its components until they are hydrated, which never happens here.
    document.documentElement.classList.add('ion-ce');
    initialize({ mode: 'md' });
  });
}
