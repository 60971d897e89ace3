import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { surveysFeature } from './surveys.reducer';

@Service()
export class SurveysFacadeService extends StoreFacade {
  getListView() {
    return this.store.select(surveysFeature.selectListView);
  }

  getPersonalListView() {
    return this.store.select(surveysFeature.selectPersonalListView);
  }

  getSurveyRun() {
    return this.store.select(surveysFeature.selectRun);
  }

  getCompletedSurvey() {
    return this.store.select(surveysFeature.selectCompletedSurvey);
  }
}
