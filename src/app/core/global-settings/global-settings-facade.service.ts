import { Service } from '@angular/core';
import { map } from 'rxjs';
import { StoreFacade } from '../store/store-facade';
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
