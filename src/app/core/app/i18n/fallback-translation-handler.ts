import { inject, Injectable } from '@angular/core';
import {
  TranslateParser,
  type MissingTranslationHandler,
  type MissingTranslationHandlerParams,
} from '@ngx-translate/core';
import { ENGLISH_TEXTS } from './english';

/** Translates a key that the current language lacks: returns the English text or, if there is none, the key itself. */
@Injectable()
export class FallbackTranslationHandler implements MissingTranslationHandler {
  private readonly parser = inject(TranslateParser);

  handle({ key, interpolateParams }: MissingTranslationHandlerParams): string {
    const text = ENGLISH_TEXTS[key];
    return text === undefined ? key : (this.parser.interpolate(text, interpolateParams) ?? text);
  }
}
