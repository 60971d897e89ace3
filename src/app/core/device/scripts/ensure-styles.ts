import { fetchFile, waitBeforeRetry, ReplacedFileError } from './fetch-file';
import { reloadWhenAvailable } from './reload-when-available';

/** Matches the font families in the app's own style sheet. An organiser's fonts are not retried. */
const FONTS = /\b(Inter|Material Icons|Material Icons Outlined)["']?$/;

const ownStyles = () => document.head.querySelector<HTMLLinkElement>('link[rel=stylesheet]');

function hasRules(link: HTMLLinkElement | null): boolean {
  try {
    return !!link?.sheet?.cssRules.length;
  } catch {
    // If the file failed to load, `sheet` may exist, but `cssRules` throws.
    return false;
  }
}

/**
 * Reloads the style sheet and its fonts if they fail to load, because browsers don't retry them. Otherwise, the page
 * would have no styles, or show the names of icons instead of icons, until the next visit.
 */
export async function ensureStyles(): Promise<void> {
  const failedFonts = new WeakSet<FontFace>();
  let failures = 0;
  // Listens for `loadingdone`, which also fires after failures, because Firefox may omit `loadingerror`.
  document.fonts.addEventListener('loadingdone', () => {
    const newlyFailed = [...document.fonts].filter(
      (font) => font.status === 'error' && FONTS.test(font.family) && !failedFonts.has(font),
    );
    if (newlyFailed.length === 0) return;
    // Remembers the failed fonts, so that each failure causes only one retry. Until the style sheet is replaced, these
    // fonts keep the status "error", and other fonts may trigger `loadingdone` again.
    newlyFailed.forEach((font) => failedFonts.add(font));
    waitBeforeRetry(++failures).then(renewStyles).catch(console.warn);
  });
  if (document.readyState !== 'complete') {
    await new Promise((loaded) => addEventListener('load', loaded, { once: true }));
  }
  if (!hasRules(ownStyles())) await renewStyles().catch(reloadWhenAvailable);
}

/**
 * Replaces the style sheet with a copy, whose fonts the browser requests again. Rejects if a release has replaced the
 * file.
 */
async function renewStyles(): Promise<void> {
  const link = ownStyles();
  for (let attempts = 1; link; attempts++) {
    try {
      await fetchFile(link.href);
      // If the URL were the same, Firefox would reuse the failed fonts.
      const copy = Object.assign(link.cloneNode(), { href: `${link.href}#` });
      // Removes the first style sheet in the document instead of `link`, so that one style sheet remains if two copies
      // load simultaneously.
      copy.addEventListener('load', () => ownStyles()?.remove());
      link.after(copy);
      return;
    } catch (error) {
      if (error instanceof ReplacedFileError) throw error;
      console.warn(error);
      await waitBeforeRetry(attempts);
    }
  }
}
