import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { encodeSegment } from '@core/api/http/api-path';
import { ReadRetryService } from '@core/api/http/read-retry.service';
import type { TranslateLoader } from '@ngx-translate/core';
import { map, of, type Observable } from 'rxjs';
import { ENGLISH_TEXTS } from './english';

type TranslationTable = Record<string, string>;

/** Loads a language's file, and adds the English strings that it lacks. English is built in, and never fetched. */
@Injectable()
export class TranslationLoader implements TranslateLoader {
  private readonly readRetry = inject(ReadRetryService);
  private readonly http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationTable> {
    if (language === 'en') return of(ENGLISH_TEXTS);
    const file$ = this.http.get<TranslationTable>(`./assets/i18n/${encodeSegment(language)}.json?cache=`);
    return this.readRetry.retryUntilSuccess(
      file$.pipe(map((table) => this.process(table, ENGLISH_TEXTS))),
      // Uses English until a retry succeeds. Otherwise, the previous event's language would stay in use.
      () => ENGLISH_TEXTS,
    );
  }

  process(table: TranslationTable, base: TranslationTable): TranslationTable {
    const texts = { ...base, ...Object.fromEntries(Object.entries(table).filter(([, text]) => text)) };
    return Object.setPrototypeOf(texts, null) as TranslationTable;
  }
}
