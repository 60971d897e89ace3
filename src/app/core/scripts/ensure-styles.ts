import { fetchFile, pauseAfter, ReplacedFileError } from './fetch-file';
import { startAgain } from './start-again';

const ownStyles = () => document.head.querySelector<HTMLLinkElement>('link[rel=stylesheet]');

function rulesOf(link: HTMLLinkElement | null): CSSRule[] {
  try {
    return Array.from(link?.sheet?.cssRules ?? []);
  } catch {
    // For a sheet that was lost, the browser may hold one whose rules cannot be read.
    return [];
  }
}

/**
 * Fetches a lost style sheet or font again, which no browser does by itself. Without them, the whole visit would have
 * no styles, and words in place of icons.
 */
export async function ensureStyles(): Promise<void> {
  ensureFonts();
  if (document.readyState !== 'complete') {
    await new Promise((loaded) => addEventListener('load', loaded, { once: true }));
  }
  const link = ownStyles();
  if (!link || rulesOf(link).length > 0) return;
  for (let tries = 1; ; tries++) {
    try {
      await fetchFile(link.href);
      link.replaceWith(link.cloneNode());
      return;
    } catch (error) {
      if (error instanceof ReplacedFileError) return startAgain(error);
      console.warn(error);
      await pauseAfter(tries);
    }
  }
}

/** Some browsers put quotes around a font's name, some do not. */
const withoutQuotes = (family: string) => family.replace(/["']/g, '');

function ensureFonts(): void {
  let tries = 0;
  document.fonts.addEventListener('loadingerror', ({ fontfaces }) => {
    const lost = fontfaces.map(({ family }) => withoutQuotes(family));
    void pauseAfter(++tries).then(() => renewFonts(lost));
  });
}

/** Writes these fonts' rules anew. The browser takes them for new fonts, and fetches them when they are needed. */
function renewFonts(families: string[]): void {
  const link = ownStyles();
  const sheet = link?.sheet;
  for (const [place, rule] of rulesOf(link).entries()) {
    if (!(rule instanceof CSSFontFaceRule)) continue;
    if (!families.includes(withoutQuotes(rule.style.getPropertyValue('font-family')))) continue;
    sheet?.deleteRule(place);
    sheet?.insertRule(rule.cssText, place);
  }
}
