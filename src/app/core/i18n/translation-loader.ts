import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { TranslateLoader } from '@ngx-translate/core';
import { map, of, type Observable } from 'rxjs';
import { encodeSegment } from '../api/api-path';
import { FailedReads } from '../loading/failed-reads.service';
import { ENGLISH } from './english';

type TranslationTable = Record<string, string>;

/** Loads a language's file over the English one, which is built in and so never fetched. */
@Injectable()
export class TranslationLoader implements TranslateLoader {
  private readonly failedReads = inject(FailedReads);
  private readonly http = inject(HttpClient);

  getTranslation(language: string): Observable<TranslationTable> {
    if (language === 'en') return of(ENGLISH);
    const file$ = this.http.get<TranslationTable>(`./assets/i18n/${encodeSegment(language)}.json?cache=`);
    return this.failedReads.untilAnswered(
      file$.pipe(map((table) => this.process(table, ENGLISH))),
      // Without any texts, the previous event's language would stay in use.
      () => ENGLISH,
    );
  }

  process(table: TranslationTable, base: TranslationTable): TranslationTable {
    const texts = { ...base, ...Object.fromEntries(Object.entries(table).filter(([, text]) => text)) };
    return Object.setPrototypeOf(texts, null) as TranslationTable;
  }
}
