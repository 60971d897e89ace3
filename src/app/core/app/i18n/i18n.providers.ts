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

/** No language is in use until an event chooses one; till then every text is the built-in English. */
export function provideI18n(): Provider[] {
  return provideTranslateService({
    loader: provideTranslateLoader(TranslationLoader),
    parser: provideTranslateParser(PluralParser),
    missingTranslationHandler: provideMissingTranslationHandler(FallbackTranslationHandler),
  });
}
