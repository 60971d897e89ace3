import { DOCUMENT, inject, provideAppInitializer, type EnvironmentProviders } from '@angular/core';
import { initialize } from '@ionic/core/components';

/**
 * Sets the toolkit up. Its own `provideIonicAngular` also provides the modal and popover controllers, which puts both
 * components, and the framework's forms, into the first download. `OverlayService` loads them on first use.
 */
export function provideToolkit(): EnvironmentProviders {
  return provideAppInitializer(() => {
    // Without this class the toolkit's styles hide its components until a hydration that never comes.
    inject(DOCUMENT).documentElement.classList.add('ion-ce');
    initialize({ mode: 'md' });
  });
}
