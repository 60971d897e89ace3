import { Service } from '@angular/core';
import { StoreFacade } from '@core/util/store/store-facade';
import { selectLoginDraft, selectLoginPageState, selectPasswordResetPageState } from './login.selectors';

@Service()
export class LoginFacadeService extends StoreFacade {
  getLoginPageState() {
    return this.store.select(selectLoginPageState);
  }

  getLoginDraft() {
    return this.store.select(selectLoginDraft);
  }

  getPasswordResetPageState() {
    return this.store.select(selectPasswordResetPageState);
  }
}
