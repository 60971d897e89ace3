import type { Provider } from '@angular/core';
import {
  provideMissingTranslationHandler,
  provideTranslateLoader,
  provideTranslateParser,
  provideTranslateService,
} from '@ngx-translate/core';
import { FallbackTranslationHandler } from './fallback-translation-handler';
import { PluralParser } from './plural-parser';
import { TranslationLoader } from './translation-loader';

/** Until an event selects a language, all texts are the built-in English texts. */
export function provideI18n(): Provider[] {
  return provideTranslateService({
    loader: provideTranslateLoader(TranslationLoader),
    parser: provideTranslateParser(PluralParser),
    missingTranslationHandler: provideMissingTranslationHandler(FallbackTranslationHandler),
  });
}
