import { Service } from '@angular/core';
import { debounceTime, distinctUntilChanged, map, startWith, type Observable } from 'rxjs';
import type { SearchControl } from './search-control';

export const SEARCH_PAUSE_MS = 300;

@Service()
export class SearchService {
  /** The initial text at once, then each new trimmed text once typing has paused. */
  getSearchObservable(control: SearchControl, initialText = ''): Observable<string> {
    return control.valueChanges.pipe(
      debounceTime(SEARCH_PAUSE_MS),
      map((text) => text.trim()),
      distinctUntilChanged(),
      startWith(initialText),
    );
  }
}
