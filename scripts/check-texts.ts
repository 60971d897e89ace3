// Checks the translations. Fails if:
// - the code uses a key that `en.json` lacks, or `en.json` is not sorted;
// - a translation has a key, a parameter or a tag that the English text lacks, or the other way round;
// - a translation has the wrong number of plural forms for its language.
import { globSync, readFileSync } from 'node:fs';
import english from '../src/assets/i18n/en.json';
import { exitWithError } from './lib/commands';
import { pluralFormCount, placeholdersOf, readTranslations, type TranslationTable } from './lib/translations';

const QUOTED_KEY = /(?<quote>['"])(?<key>[A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)\k<quote>/g;
const PIPED_KEY = /'(?<key>[A-Z][A-Z0-9]*)'\s*\|\s*translate/g;
// Ignores injection tokens and protocol constants, which are spelled like keys. The constants are in core/api/models
// and in *.wire.ts files.
const TOKEN_NAME = /new InjectionToken[^(]*(?:\([^'"]*)?\(\s*'\w+'/g;
const HOLDS_NO_TEXTS = /\.(test|wire)\.ts$|core[\\/]api[\\/]models[\\/]/;

const keys = Object.keys(english);
const problems: string[] = [];

for (const path of globSync('src/app/**/*.{ts,html}').filter((path) => !HOLDS_NO_TEXTS.test(path))) {
  const source = readFileSync(path, 'utf8').replace(TOKEN_NAME, '');
  for (const match of [...source.matchAll(QUOTED_KEY), ...source.matchAll(PIPED_KEY)]) {
    const key = match.groups?.['key'] ?? '';
    if (!(key in english)) problems.push(`${path}: ${key} is not in en.json`);
  }
}

const misplaced = keys.find((key, index) => key < (keys[index - 1] ?? ''));
if (misplaced) problems.push(`en.json is not sorted at ${misplaced}`);

for (const [language, table] of readTranslations()) {
  const forms = pluralFormCount(language);
  for (const [key, text] of Object.entries(table)) {
    const original = (english as TranslationTable)[key];
    if (original === undefined) problems.push(`${language}.json: ${key} is not in en.json`);
    else if (text && placeholdersOf(text) !== placeholdersOf(original)) {
      problems.push(`${language}.json: ${key} should hold exactly "${placeholdersOf(original)}"`);
    }
    const count = text.split('|').length;
    // A text with one or two plural forms is valid, even if its language has more forms. But a text with more than two
    // must have all forms of its language.
    if (count > 2 ? count !== forms : count > forms) {
      problems.push(`${language}.json: ${key} has ${count} forms, where the language takes ${forms}`);
    }
  }
}

if (problems.length > 0) exitWithError(problems.join('\n'));
