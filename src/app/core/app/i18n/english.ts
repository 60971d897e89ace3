import json from '@assets/i18n/en.json' with { loader: 'text' };

/**
 * The built-in texts. They are parsed from JSON, which is several times faster than an object literal. The object has
 * no prototype, because a user's text such as "constructor" would otherwise match an inherited property.
 */
export const ENGLISH = Object.setPrototypeOf(JSON.parse(json as unknown as string), null) as Record<string, string>;
