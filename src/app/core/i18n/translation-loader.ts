import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { TranslateLoader } from '@ngx-translate/core';
import { catchError, defer, forkJoin, map, of, type Observable } from 'rxjs';
import { encodeSegment } from '../api/api-path';

type TranslationTable = Record<string, string>;

/** Loads a language's file over the English one. */
@Injectable()
export class TranslationLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationTable> {
    const own = language === 'en' ? of({}) : this.getFile(language);
    return forkJoin([own, this.getFile('en')]).pipe(
      map(([table, english]) => this.process(table, english)),
      // An empty table shows the built-in English. A failure would leave the previous event's language in use.
      catchError(() => of({})),
    );
  }

  process(table: TranslationTable, english: TranslationTable): TranslationTable {
    return { ...english, ...Object.fromEntries(Object.entries(table).filter(([, text]) => text)) };
  }

  private getFile(language: string) {
    return defer(() => this.http.get<TranslationTable>(`./assets/i18n/${encodeSegment(language)}.json?cache=`));
  }
}
