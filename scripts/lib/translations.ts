import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';

export type TranslationTable = Record<string, string>;

/** Every language's table by its code. A file that is not JSON throws, with its name. */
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

/** The parameters and tags of a text, in a form that two texts can be compared by. */
export function placeholdersOf(text: string): string {
  const parameters = new Set(text.match(/{{\s*\w+\s*}}/g)?.map((parameter) => parameter.replace(/\s/g, '')));
  return [...parameters, ...(text.match(/<\/?\w[^>]*>/g) ?? [])].sort().join(' ');
}

/** How many forms a noun takes with whole numbers, as `PluralParser` reads them. */
export function pluralFormCount(language: string): number {
  const rules = new Intl.PluralRules(language.replaceAll('_', '-'));
  return new Set(Array.from({ length: 200 }, (_, count) => rules.select(count))).size;
}
