import { Service } from '@angular/core';
import { StoreFacade } from '@core/store/store-facade';
import { selectLoginPageState, selectPasswordResetPageState } from './login.selectors';

@Service()
export class LoginFacadeService extends StoreFacade {
  getLoginPageState() {
    return this.store.select(selectLoginPageState);
  }

  getPasswordResetPageState() {
    return this.store.select(selectPasswordResetPageState);
  }
}
