import { fetchFile, pauseAfter, ReplacedFileError } from './fetch-file';
import { startAgain } from './start-again';

/** No browser asks again for a lost style sheet, and the visit would go on without its looks, with words for icons. */
export async function ensureStyles(): Promise<void> {
  if (document.readyState !== 'complete') {
    await new Promise((loaded) => addEventListener('load', loaded, { once: true }));
  }
  const link = document.head.querySelector<HTMLLinkElement>('link[rel=stylesheet]');
  if (!link || link.sheet?.cssRules.length) return;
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
