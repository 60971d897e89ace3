import type { Provider } from '@angular/core';
import { provideMissingTranslationHandler, provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { FallbackTranslationHandler } from './fallback-translation-handler';
import { TranslationLoader } from './translation-loader';

/** No language is in use until an event chooses one; till then every text is the built-in English. */
export function provideI18n(): Provider[] {
  return provideTranslateService({
    loader: provideTranslateLoader(TranslationLoader),
    missingTranslationHandler: provideMissingTranslationHandler(FallbackTranslationHandler),
  });
}
