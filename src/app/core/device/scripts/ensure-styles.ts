import { fetchFile, waitBeforeRetry, ReplacedFileError } from './fetch-file';
import { reloadWhenAvailable } from './reload-when-available';

/** The app's fonts that come as files. Those that an organiser names are their own affair. */
const FONTS = /\b(Inter|Material Icons|Material Icons Outlined)["']?$/;

const ownStyles = () => document.head.querySelector<HTMLLinkElement>('link[rel=stylesheet]');

function hasRules(link: HTMLLinkElement | null): boolean {
  try {
    return !!link?.sheet?.cssRules.length;
  } catch {
    // For a sheet that was lost, the browser may hold one whose rules cannot be read.
    return false;
  }
}

/**
 * Fetches a lost style sheet or font again, which no browser does by itself. Without them, the whole visit would have
 * no styles, and words in place of icons.
 */
export async function ensureStyles(): Promise<void> {
  let losses = 0;
  document.fonts.addEventListener('loadingerror', ({ fontfaces }) => {
    if (fontfaces.some(({ family }) => FONTS.test(family)))
      waitBeforeRetry(++losses).then(renewStyles).catch(console.warn);
  });
  if (document.readyState !== 'complete') {
    await new Promise((loaded) => addEventListener('load', loaded, { once: true }));
  }
  if (!hasRules(ownStyles())) await renewStyles().catch(reloadWhenAvailable);
}

/**
 * Puts a new copy in the place of the style sheet. The browser takes its fonts for new ones, and asks for them again. Fails
 * once a release has replaced the file.
 */
async function renewStyles(): Promise<void> {
  const link = ownStyles();
  for (let tries = 1; link; tries++) {
    try {
      await fetchFile(link.href);
      // From the same address, Firefox would take the copy's fonts for those that it has lost.
      const copy = Object.assign(link.cloneNode(), { href: `${link.href}#` });
      // The first one goes, so that one stays even where two copies come at once.
      copy.addEventListener('load', () => ownStyles()?.remove());
      link.after(copy);
      return;
    } catch (error) {
      if (error instanceof ReplacedFileError) throw error;
      console.warn(error);
      await waitBeforeRetry(tries);
    }
  }
}
