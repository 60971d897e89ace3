import { Injectable } from '@angular/core';
import { TranslateDefaultParser } from '@ngx-translate/core';
import { toLanguageTag } from './choose-language';

/**
 * For texts with so many forms: the plural category of each form. The last one, not listed, is for all other numbers.
 */
const CATEGORIES: Partial<Record<number, Intl.LDMLPluralRule[]>> = {
  2: ['one'],
  3: ['one', 'few'],
  6: ['zero', 'one', 'two', 'few', 'many'],
};

type Interpolate = TranslateDefaultParser['interpolateString'];

/** Lets a text hold the forms that it takes, "{{count}} day|{{count}} days": the first number given to it decides. */
@Injectable()
export class PluralParser extends TranslateDefaultParser {
  protected override interpolateString(...[text, params, context]: Parameters<Interpolate>): string {
    const forms = text.split('|');
    return super.interpolateString(
      forms.length > 1 ? choosePluralForm(forms, params, context?.lang) : text,
      params,
      context,
    );
  }

  /** What a record lacks leaves a gap, not the word "null". */
  protected override formatValue(value: unknown): string | undefined {
    return super.formatValue(value === null ? '' : value);
  }
}

// As with dates, making one costs far more than using it, and every session's card holds such a text or two.
const rules = new Map<string, Intl.PluralRules>();

function rulesOf(language: string): Intl.PluralRules {
  const pluralRules = rules.get(language) ?? new Intl.PluralRules(toLanguageTag(language));
  rules.set(language, pluralRules);
  return pluralRules;
}

function choosePluralForm(forms: string[], params: object = {}, language = 'en'): string {
  const count = Object.values(params).find((value) => typeof value === 'number') ?? NaN;
  return forms.at(CATEGORIES[forms.length]?.indexOf(rulesOf(language).select(count)) ?? -1) ?? '';
}
