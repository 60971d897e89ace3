// Lists what each language lacks. The app shows those texts in English, so this fails nothing.
import english from '../src/assets/i18n/en.json';
import { readTranslations } from './lib/translations';

for (const [language, table] of readTranslations()) {
  // American English holds only the texts that differ.
  if (language === 'en_US') continue;
  const missing = Object.keys(english).filter((key) => !table[key]);
  console.log([`${language}: ${missing.length || 'nothing'} missing`, ...missing].join('\n  '));
}
