import { Service } from '@angular/core';
import { apiPath } from '@core/api/http/api-path';
import type { Observable } from 'rxjs';
import type { AppAction } from '../actions/app-action.model';
import { EventList } from './event-list';

@Service()
export class ActionsUtilityService {
  private readonly actions = new EventList<AppAction>(apiPath`/actions/`);

  fetchActions(appName: string): Observable<AppAction[]> {
    return this.actions.fetch(appName);
  }

  getActions(): AppAction[] {
    return this.actions.current();
  }
}
