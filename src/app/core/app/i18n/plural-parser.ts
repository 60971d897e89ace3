import { Injectable } from '@angular/core';
import { TranslateDefaultParser } from '@ngx-translate/core';
import { toLanguageTag } from './choose-language';

/**
 * Maps the number of plural forms in a string to the plural categories of these forms. The last form has no category,
 * because it is for all other numbers.
 */
const PLURAL_CATEGORIES: Partial<Record<number, Intl.LDMLPluralRule[]>> = {
  2: ['one'],
  3: ['one', 'few'],
  6: ['zero', 'one', 'two', 'few', 'many'],
};

type Interpolate = TranslateDefaultParser['interpolateString'];

/** Selects the plural form of a string such as "{{count}} day|{{count}} days" by its first numeric parameter. */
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

  /** Replaces a parameter that is `null` with an empty string, instead of the word "null". */
  protected override formatValue(value: unknown): string | undefined {
    return super.formatValue(value === null ? '' : value);
  }
}

// Cached, because creating a rule is slow, and each session card has several strings with plural forms.
const rules = new Map<string, Intl.PluralRules>();

function rulesOf(language: string): Intl.PluralRules {
  const pluralRules = rules.get(language) ?? new Intl.PluralRules(toLanguageTag(language));
  rules.set(language, pluralRules);
  return pluralRules;
}

function choosePluralForm(forms: string[], params: object = {}, language = 'en'): string {
  const count = Object.values(params).find((value) => typeof value === 'number') ?? NaN;
  return forms.at(PLURAL_CATEGORIES[forms.length]?.indexOf(rulesOf(language).select(count)) ?? -1) ?? '';
}
