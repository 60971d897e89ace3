// Checks the translations. Fails if:
// - the code uses a key that `en.json` lacks, or `en.json` is not sorted;
// - the code composes a key, such as `'DAY_' + day`, which `splitTexts` couldn't find;
// - a translation has a key, a parameter or a tag that the English text lacks, or the other way round;
// - a translation has the wrong number of plural forms for its language.
import { globSync, readFileSync } from 'node:fs';
import english from '../src/assets/i18n/en.json';
import { exitWithError } from './lib/commands';
import { pluralFormCount, placeholdersOf, readTranslations, type TranslationTable } from './lib/translations';

const QUOTED_KEY = /(?<quote>['"])(?<key>[A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)\k<quote>/g;
const COMPOSED_KEY = /['"`](?<start>(?:[A-Z][A-Z0-9]*_)+)(?:\$\{|['"]\s*\+)/g;
const PIPED_KEY = /'(?<key>[A-Z][A-Z0-9]*)'\s*\|\s*translate/g;
// These patterns exclude injection tokens and protocol constants, which are spelled like translation keys. The
// constants are in core/api/models and in *.wire.ts files.
const TOKEN_NAME = /new InjectionToken[^(]*(?:\([^'"]*)?\(\s*'\w+'/g;
const FILE_WITHOUT_TEXTS = /\.(test|wire)\.ts$|core[\\/]api[\\/]models[\\/]/;

const keys = Object.keys(english);
const problems: string[] = [];

for (const path of globSync('src/app/**/*.{ts,html}').filter((path) => !FILE_WITHOUT_TEXTS.test(path))) {
  const source = readFileSync(path, 'utf8').replace(TOKEN_NAME, '');
  for (const match of [...source.matchAll(QUOTED_KEY), ...source.matchAll(PIPED_KEY)]) {
    const key = match.groups?.['key'] ?? '';
    if (!(key in english)) problems.push(`${path}: ${key} is not in en.json`);
  }
  for (const { groups } of source.matchAll(COMPOSED_KEY))
    problems.push(`${path}: write the keys that begin with ${groups?.['start']} in full`);
}

const misplacedKey = keys.find((key, index) => key < (keys[index - 1] ?? ''));
if (misplacedKey) problems.push(`en.json is not sorted at ${misplacedKey}`);

for (const [language, table] of readTranslations()) {
  const forms = pluralFormCount(language);
  for (const [key, text] of Object.entries(table)) {
    const original = (english as TranslationTable)[key];
    if (original === undefined) problems.push(`${language}.json: ${key} is not in en.json`);
    else if (text && placeholdersOf(text) !== placeholdersOf(original)) {
      problems.push(`${language}.json: ${key} should hold exactly "${placeholdersOf(original)}"`);
    }
    const count = text.split('|').length;
    // A translation with one or two plural forms is valid, even if its language has more forms. But a translation with
    // more than two must have all forms of its language.
    if (count > 2 ? count !== forms : count > forms) {
      problems.push(`${language}.json: ${key} has ${count} forms, where the language takes ${forms}`);
    }
  }
}

if (problems.length > 0) exitWithError(problems.join('\n'));
