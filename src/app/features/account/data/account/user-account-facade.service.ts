import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { createSelector } from '@ngrx/store';
import { userAccountFeature } from './user-account.reducer';

const selectMfaInitialising = createSelector(userAccountFeature.selectMfa, (mfa) => mfa.initialising);
const selectMfaDevices = createSelector(userAccountFeature.selectMfa, (mfa) => mfa.devices);

@Service()
export class UserAccountFacadeService extends StoreFacade {
  getMfaInitialising() {
    return this.store.select(selectMfaInitialising);
  }

  getMfaDevices() {
    return this.store.select(selectMfaDevices);
  }
}
