import english from '@assets/i18n/en.json';
import { RolldownMagicString, type Plugin } from 'rolldown';

/** The content of `en.json`, which `core/app/i18n/english.ts` has as a string. */
const ALL_TEXTS = /`\{\n {2}"[^]*?\n\}\n`/;
const KEY = /\b[A-Z][A-Z0-9_]+\b/g;

/**
 * Moves each English text into the scripts that name its key, so that the first download doesn't contain the texts of
 * all pages.
 */
export const splitTexts: Plugin = {
  name: 'split-texts',
  renderChunk(code, { name }) {
    // The framework's script runs before `pvTexts` exists, and shows no texts. A word in it may still equal a key.
    if (name === 'main') return null;
    const allTexts = ALL_TEXTS.exec(code)?.[0] ?? '';
    if (name === 'app' && !allTexts) throw new Error('The English texts are no longer in the app script.');
    const keys = new Set(code.replace(allTexts, '').match(KEY));
    const texts = Object.entries(english).filter(([key]) => keys.has(key));
    const script = new RolldownMagicString(code);
    if (allTexts) script.replace(allTexts, '"{}"');
    if (texts.length > 0) script.append(`\nObject.assign(pvTexts,${JSON.stringify(Object.fromEntries(texts))});`);
    return { code: script.toString(), map: script.generateMap({ hires: true }).toString() };
  },
};
