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

/** Sets no initial language, so the app uses the built-in English strings until an event's language is applied. */
export function provideI18n(): Provider[] {
  return provideTranslateService({
    loader: provideTranslateLoader(TranslationLoader),
    parser: provideTranslateParser(PluralParser),
    missingTranslationHandler: provideMissingTranslationHandler(FallbackTranslationHandler),
  });
}
