import { provideAppInitializer, type EnvironmentProviders } from '@angular/core';
import { initialize } from '@ionic/core/components';

/**
 * Sets Ionic up. Its own `provideIonicAngular` also provides the modal and popover controllers, which puts both
 * components, and the framework's forms, into the first download. `OverlayService` loads them on first use.
 */
export function provideIonicCore(): EnvironmentProviders {
  return provideAppInitializer(() => {
    // Without this class, Ionic's styles hide its components until they are hydrated, which never happens here.
    document.documentElement.classList.add('ion-ce');
    initialize({ mode: 'md' });
  });
}
