// Lists the missing translations of each language. This is never an error, because the app shows the English text
// instead.
import english from '../src/assets/i18n/en.json';
import { readTranslations } from './lib/translations';

for (const [language, table] of readTranslations()) {
  // `en_US.json` contains only the translations that differ from `en.json`.
  if (language === 'en_US') continue;
  const missing = Object.keys(english).filter((key) => !table[key]);
  console.log([`${language}: ${missing.length || 'nothing'} missing`, ...missing].join('\n  '));
}
