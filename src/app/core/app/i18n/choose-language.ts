/**
 * Returns the language for an event. If no language is stored, and the browser accepts several of the event's
 * languages, returns the one that comes first in the event's list.
 */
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
 * Converts the name of a language file to a tag for browsers and screen readers. File names have underscores ("en_US").
 * The file "pt" is for Portugal, but the tag "pt" stands for Brazil, which has other plurals.
 */
export function toLanguageTag(code: string): string {
  return code === 'pt' ? 'pt-PT' : code.replaceAll('_', '-');
}

/**
 * Adds the writing system to a language tag: "zh-CN" becomes "zh-Hans-CN". Browsers specify the country, but the app's
 * languages specify the writing system.
 */
function withScript(tag: string): string {
  try {
    return new Intl.Locale(tag).maximize().toString();
  } catch {
    return tag;
  }
}
