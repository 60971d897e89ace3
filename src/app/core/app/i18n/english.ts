import json from '@assets/i18n/en.json' with { loader: 'text' };

/**
 * The built-in texts. Browsers read them several times faster from a text than from code. They have no prototype, or
 * somebody's word such as "constructor" would be found among them.
 */
export const ENGLISH = Object.setPrototypeOf(JSON.parse(json as unknown as string), null) as Record<string, string>;
