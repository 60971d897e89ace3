import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';

export type TranslationTable = Record<string, string>;

/** Returns the translations by language code. If a file isn't valid JSON, throws an error with its name. */
export function readTranslations(): Map<string, TranslationTable> {
  const paths = globSync('src/assets/i18n/*.json').sort();
  return new Map(
    paths.map((path) => {
      try {
        return [basename(path, '.json'), JSON.parse(readFileSync(path, 'utf8')) as TranslationTable];
      } catch (cause) {
        throw new Error(`${path} is not valid JSON.`, { cause });
      }
    }),
  );
}

/** Returns the parameters and tags of a translation as a string, for comparison with the English text. */
export function placeholdersOf(text: string): string {
  const parameters = new Set(text.match(/{{\s*\w+\s*}}/g)?.map((parameter) => parameter.replace(/\s/g, '')));
  return [...parameters, ...(text.match(/<\/?\w[^>]*>/g) ?? [])].sort().join(' ');
}

/** Returns how many plural forms a language has for whole numbers, as `PluralParser` expects them. */
export function pluralFormCount(language: string): number {
  const rules = new Intl.PluralRules(language.replaceAll('_', '-'));
  return new Set(Array.from({ length: 200 }, (_, count) => rules.select(count))).size;
}
