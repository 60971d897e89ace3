import { AngularDelegate, ConfigToken } from '@ionic/angular/common';

/**
 * The providers that Ionic's controllers need to show a component. Import this file on first use, because it loads
 * Angular's forms.
 */
export const OVERLAY_PROVIDERS = [AngularDelegate, { provide: ConfigToken, useValue: { useSetInputAPI: true } }];
