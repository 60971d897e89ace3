import json from '@assets/i18n/en.json' with { loader: 'text' };

/** The built-in texts. Browsers read them several times faster from a text than from code. */
export const ENGLISH = JSON.parse(json as unknown as string) as Record<string, string>;
