import { inject, Service } from '@angular/core';
import { AuthenticationFacadeService } from '@core/authentication/authentication-facade.service';

/** Whoever needs captions needs them in the next video, too. */
@Service()
export class CaptionsPreferenceService {
  /** The name of those that were switched on last. */
  name?: string;

  constructor() {
    inject(AuthenticationFacadeService).loginEnded$.subscribe(() => (this.name = undefined));
  }
}
