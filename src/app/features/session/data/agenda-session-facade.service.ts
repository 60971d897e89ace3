import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { sessionZoomFeature } from '../zoom/session-zoom.reducer';
import { sessionPageFeature } from './session-page.reducer';

/** Selects the state of the session's page. Each tab has its own slice, in the same folder as its components. */
@Service()
export class AgendaSessionFacadeService extends StoreFacade {
  getPage() {
    return this.store.select(sessionPageFeature.selectSessionPageState);
  }

  getSessionSession() {
    return this.store.select(sessionPageFeature.selectSession);
  }

  getSessionModule() {
    return this.store.select(sessionPageFeature.selectModule);
  }

  getSessionEmbeddedVideoCallUrl() {
    return this.store.select(sessionPageFeature.selectEmbeddedVideoCallUrl);
  }

  getZoomConfig() {
    return this.store.select(sessionZoomFeature.selectConfig);
  }
}
