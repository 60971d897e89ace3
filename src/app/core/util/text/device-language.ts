/**
 * Returns the browser's language for `Intl`. Returns undefined for an invalid language such as "en-US@posix", for which
 * `Intl` would throw. `Intl` then uses its own default.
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

/** Returns the language for dates: American English for all variants of English, or else the device's language. */
export function americanOrDeviceLanguage(): string | undefined {
  return isEnglishDevice() ? 'en-US' : deviceLanguage();
}
