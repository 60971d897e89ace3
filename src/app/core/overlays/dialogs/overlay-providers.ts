import { AngularDelegate, ConfigToken } from '@ionic/angular/common';

/** What Ionic's controllers need to show a component. It brings the framework's forms, so it comes on first use. */
export const OVERLAY_PROVIDERS = [AngularDelegate, { provide: ConfigToken, useValue: { useSetInputAPI: true } }];
