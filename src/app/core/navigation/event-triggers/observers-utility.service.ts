import { Service } from '@angular/core';
import { apiPath } from '@core/api/http/api-path';
import type { Observable } from 'rxjs';
import { AppScopedList } from './app-scoped-list';
import type { TriggerObserver } from './trigger-observer.model';

@Service()
export class ObserversUtilityService {
  private readonly observers = new AppScopedList<TriggerObserver>(apiPath`/observers/`);

  fetchObservers(appName: string): Observable<TriggerObserver[]> {
    return this.observers.fetch(appName);
  }

  getObservers(): TriggerObserver[] {
    return this.observers.currentItems();
  }
}
