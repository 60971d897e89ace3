/**
 * The browser's language, for `Intl`. A browser without one may name what is no language ("en-US@posix"), and `Intl`
 * would throw: its own default serves instead.
 */
export function deviceLanguage(): string | undefined {
  try {
    return Intl.getCanonicalLocales(navigator.language)[0];
  } catch {
    return undefined;
  }
}
