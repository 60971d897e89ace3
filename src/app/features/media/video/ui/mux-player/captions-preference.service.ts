import { inject, Service } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';

/** Remembers the selected captions for the next video. */
@Service()
export class CaptionsPreferenceService {
  /** The label of the captions, or `undefined` if the viewer has switched captions off. */
  name?: string;

  constructor() {
    inject(AuthenticationFacadeService).loginEnded$.subscribe(() => (this.name = undefined));
  }
}
