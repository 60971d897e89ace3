import { httpUrl } from '../links/safe-url';
import { scopeCssRules } from './scope-css-rules';

const IMPORTS = /@import\s+(?:url\(\s*["']?([^"')\s]+)["']?\s*\)|["']([^"']+)["'])([^;]*);/gi;

const LINE_HEIGHTS = /(\bline-height\s*:\s*|\bfont\s*:[^;{}/]*\/\s*)(\d*\.?\d+)(px|pt)\b/gi;
const TEXT_SIZES = /\bfont(?:-size)?\s*:[^;{}]*/gi;
const LENGTHS = /(?<!clamp\(|[\d.])(\d*\.?\d+)(px|pt)\b/gi;

let textCount = 0;

/**
 * Sizes of text by the root's, so that they grow with the text size that the phone's user has set. In a drawing, which
 * does not grow, the styles of `pv-rich-text` take that back.
 */
function inRem(css: string): string {
  const toRem = (size: string, unit: string) =>
    `calc(${Number(size) / (unit.toLowerCase() === 'px' ? 16 : 12)} * var(--pv-rem, 1rem))`;
  return (
    css
      // A line keeps its height, or the words of a button as high as that would leave it, until larger ones need more.
      .replace(
        LINE_HEIGHTS,
        (_, before: string, size: string, unit: string) => `${before}clamp(${size}${unit}, 1em, ${toRem(size, unit)})`,
      )
      .replace(TEXT_SIZES, (sizes) => sizes.replace(LENGTHS, (_, size: string, unit: string) => toRem(size, unit)))
  );
}

/**
 * Takes the style sheets out of an organiser's markup and applies them to `host` alone, or to all that has the same
 * `scope`. Returns what takes them away again.
 */
export function applyOrganiserStyles(markup: DocumentFragment, host: HTMLElement, scope?: string): () => void {
  const name = (host.dataset['organiser'] ??= scope ?? `text-${++textCount}`);
  const ownSheets = new Set<CSSStyleSheet>();
  const loadedUrls = new Set<string>();

  const addSheet = (options: CSSStyleSheetInit, before?: CSSStyleSheet) => {
    const sheet = new CSSStyleSheet(options);
    const sheets = document.adoptedStyleSheets;
    ownSheets.add(sheet);
    sheets.splice(before ? sheets.indexOf(before) : sheets.length, 0, sheet);
    return sheet;
  };
  const fill = (sheet: CSSStyleSheet, css: string) => {
    // The text may be gone before a linked sheet comes.
    if (!document.adoptedStyleSheets.includes(sheet)) return;
    // Browsers ignore `@import` in a sheet that is made by script, so each import is loaded as a sheet of its own.
    const rest = inRem(css).replace(IMPORTS, (_, url?: string, text?: string, media?: string) => {
      load(url ?? text, media?.trim() ?? '', sheet);
      return '';
    });
    sheet.replaceSync(rest);
    scopeCssRules(sheet, `[data-organiser="${name}"]`);
  };
  const load = (address: string | null | undefined, media: string, before?: CSSStyleSheet) => {
    const href = httpUrl(address);
    // Sheets that import each other would load without end.
    if (!href || loadedUrls.has(href)) return;
    loadedUrls.add(href);
    const sheet = addSheet({ baseURL: href, media }, before);
    fetch(href, { credentials: 'omit' })
      .then(async (response) => fill(sheet, response.ok ? await response.text() : ''))
      .then(() => host.dispatchEvent(new Event('load')))
      // If the sheet's host lets no script read it, it is linked instead, and then reaches the whole app.
      .catch(() => {
        const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href, media });
        if (document.adoptedStyleSheets.includes(sheet)) host.append(link);
      });
  };

  for (const element of markup.querySelectorAll('[style]:not(svg *)'))
    element.setAttribute('style', inRem(element.getAttribute('style') ?? ''));

  const elements = markup.querySelectorAll('style, link');
  for (const element of elements) {
    element.remove();
    const media = element.getAttribute('media') ?? '';
    if (element.matches('link')) load(element.getAttribute('href'), media);
    else fill(addSheet({ media }), element.textContent);
  }

  return () => {
    document.adoptedStyleSheets = document.adoptedStyleSheets.filter((sheet) => !ownSheets.has(sheet));
  };
}
