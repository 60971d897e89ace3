/**
 * The browser's language, for `Intl`. A browser without one may name what is no language ("en-US@posix"), and `Intl`
 * would throw: its own default serves instead.
 */
export function deviceLanguage(): string | undefined {
  try {
    const [language] = Intl.getCanonicalLocales(navigator.language);
    return language && /^ar\b|-SA\b/.test(language)
      ? new Intl.Locale(language, { calendar: 'gregory' }).toString()
      : language;
  } catch {
    return undefined;
  }
}

export function isEnglishDevice(): boolean {
  return /^en\b/i.test(navigator.language);
}

/** For dates that are written the American way in all English. In every other language they are written its own way. */
export function americanOrDeviceLanguage(): string | undefined {
  return isEnglishDevice() ? 'en-US' : deviceLanguage();
}
