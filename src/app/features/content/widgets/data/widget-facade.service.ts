import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { widgetFeature } from './widget.reducer';

@Service()
export class WidgetFacadeService extends StoreFacade {
  getInitialising() {
    return this.store.select(widgetFeature.selectInitialising);
  }

  getGrid() {
    return this.store.select(widgetFeature.selectGrid);
  }
}
