import json from '@assets/i18n/en.json' with { loader: 'text' };

/**
 * The built-in strings. They are parsed from JSON, which is several times faster than an object literal. The object has
 * no prototype, so that a lookup of a user's text, such as "constructor", never finds an inherited property.
 */
export const ENGLISH_TEXTS = Object.setPrototypeOf(JSON.parse(json as unknown as string), null) as Record<
  string,
  string
>;

// In the optimised build, each script adds the texts whose keys it names (`scripts/lib/split-texts.ts`).
Object.assign(globalThis, { pvTexts: ENGLISH_TEXTS });
