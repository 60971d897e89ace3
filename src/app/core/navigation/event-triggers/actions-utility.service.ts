import { Service } from '@angular/core';
import { apiPath } from '@core/api/http/api-path';
import type { Observable } from 'rxjs';
import type { AppAction } from '../organiser-actions/app-action.model';
import { AppScopedList } from './app-scoped-list';

@Service()
export class ActionsUtilityService {
  private readonly actions = new AppScopedList<AppAction>(apiPath`/actions/`);

  fetchActions(appName: string): Observable<AppAction[]> {
    return this.actions.fetch(appName);
  }

  getActions(): AppAction[] {
    return this.actions.currentItems();
  }
}
