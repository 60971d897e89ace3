// Lists the missing texts of each language. This is never an error, because the app shows these texts in English.
import english from '../src/assets/i18n/en.json';
import { readTranslations } from './lib/translations';

for (const [language, table] of readTranslations()) {
  // American English contains only the texts that differ.
  if (language === 'en_US') continue;
  const missing = Object.keys(english).filter((key) => !table[key]);
  console.log([`${language}: ${missing.length || 'nothing'} missing`, ...missing].join('\n  '));
}
