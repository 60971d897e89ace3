import { Service } from '@angular/core';
import { debounceTime, defer, distinctUntilChanged, map, startWith, type Observable } from 'rxjs';
import type { SearchControl } from './search-control';

export const SEARCH_DEBOUNCE_MS = 300;

@Service()
export class SearchService {
  /** Emits the trimmed text immediately, and then after each pause in typing. */
  getSearchObservable(control: SearchControl): Observable<string> {
    return defer(() =>
      control.valueChanges.pipe(
        debounceTime(SEARCH_DEBOUNCE_MS),
        startWith(control.value),
        map((text) => text.trim()),
        distinctUntilChanged(),
      ),
    );
  }
}
