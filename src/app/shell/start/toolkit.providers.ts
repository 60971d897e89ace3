import { DOCUMENT, inject, provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import { initialize } from '@ionic/core/components';

const CONFIG = { mode: 'md', useSetInputAPI: true } as const;

/**
 * Sets the toolkit up. Its own `provideIonicAngular` also provides the modal and popover controllers,
 * which puts both components into the first download; `OverlayService` loads them on first use.
 */
export function provideToolkit() {
  return [
    { provide: ConfigToken, useValue: CONFIG },
    AngularDelegate,
    provideAppInitializer(() => {
      // Without this class the toolkit's styles hide its components until a hydration that never comes.
      inject(DOCUMENT).documentElement.classList.add('ion-ce');
      initialize(CONFIG);
    }),
  ];
}
