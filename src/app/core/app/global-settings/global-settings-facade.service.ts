import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { map } from 'rxjs';
import { globalSettingsFeature } from './global-settings.reducer';

@Service()
export class GlobalSettingsFacadeService extends StoreFacade {
  getCanCreateDelegateMeetings() {
    return this.getMeetingConfig().pipe(map((config) => config?.delegate_to_delegate));
  }

  getMeetingConfig() {
    return this.store.select(globalSettingsFeature.selectMeetingBookingConfig);
  }
}
