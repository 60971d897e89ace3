import { inject, Injectable } from '@angular/core';
import {
  TranslateParser,
  type MissingTranslationHandler,
  type MissingTranslationHandlerParams,
} from '@ngx-translate/core';
import { ENGLISH } from './english';

/** Answers for a key that no loaded table holds: the built-in English, else the text as it came. */
@Injectable()
export class FallbackTranslationHandler implements MissingTranslationHandler {
  private readonly parser = inject(TranslateParser);

  handle({ key, interpolateParams }: MissingTranslationHandlerParams): string {
    const text = ENGLISH[key];
    return text === undefined ? key : (this.parser.interpolate(text, interpolateParams) ?? text);
  }
}
