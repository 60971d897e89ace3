/** The event's order decides among the languages that the browser accepts, not the browser's. */
export function chooseLanguage(
  offered: readonly string[],
  stored: string | undefined,
  browserLanguages: readonly string[],
): string | undefined {
  if (offered.length === 1) return offered[0];
  return stored || offered.find((code) => browserLanguages.some((tag) => covers(code, tag))) || offered[0];
}

/** "pt" covers "pt-BR", and "es_419" covers "es-419"; "ar" does not cover "es-AR". */
function covers(code: string, tag: string): boolean {
  const prefix = `${code.replaceAll('_', '-').toLowerCase()}-`;
  return [tag, withScript(tag)].some((spelling) => `${spelling.toLowerCase()}-`.startsWith(prefix));
}

/**
 * The code as browsers and screen readers know it. Language files are named with underscores ("en_US"), and the one for
 * Portuguese is Portugal's, where a bare "pt" stands for Brazil's, with other plurals.
 */
export function toLanguageTag(code: string): string {
  return code === 'pt' ? 'pt-PT' : code.replaceAll('_', '-');
}

/** "zh-Hans-CN" for "zh-CN": browsers name a country where the app names a script. */
function withScript(tag: string): string {
  try {
    return new Intl.Locale(tag).maximize().toString();
  } catch {
    return tag;
  }
}
