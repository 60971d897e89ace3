import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { userProfileFeature } from './user-profile.reducer';

@Service()
export class UserProfileFacadeService extends StoreFacade {
  getUserProfilePageState() {
    return this.store.select(userProfileFeature.selectUserProfileState);
  }
}
