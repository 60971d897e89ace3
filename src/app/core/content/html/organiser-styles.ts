import { httpUrl } from '../links/safe-url';
import { scopeCssRules } from './scope-css-rules';

const IMPORTS = /@import\s+(?:url\(\s*["']?([^"')\s]+)["']?\s*\)|["']([^"']+)["'])([^;]*);/gi;

const LINE_HEIGHTS = /(\bline-height\s*:\s*|\bfont\s*:[^;{}/]*\/\s*)(\d*\.?\d+)(px|pt)\b/gi;
const TEXT_SIZES = /\bfont(?:-size)?\s*:[^;{}]*/gi;
const LENGTHS = /(?<!clamp\(|[\d.])(\d*\.?\d+)(px|pt)\b/gi;

let textCount = 0;

/**
 * Converts text sizes to `rem`, so that text grows with the text size set on the phone. An SVG doesn't grow with it, so
 * the styles of `pv-rich-text` undo the conversion for text in an SVG.
 */
function inRem(css: string): string {
  const toRem = (size: string, unit: string) =>
    `calc(${Number(size) / (unit.toLowerCase() === 'px' ? 16 : 12)} * var(--pv-rem, 1rem))`;
  return (
    css
      // Increases a line height only if enlarged text wouldn't fit, so that elements such as buttons keep their height.
      .replace(
        LINE_HEIGHTS,
        (_, before: string, size: string, unit: string) => `${before}clamp(${size}${unit}, 1em, ${toRem(size, unit)})`,
      )
      .replace(TEXT_SIZES, (sizes) => sizes.replace(LENGTHS, (_, size: string, unit: string) => toRem(size, unit)))
  );
}

/**
 * Removes the style sheets from an organiser's markup, and applies them only to `host`, or to all hosts with the same
 * `scope`. Returns a function that removes the styles.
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
  const setStyles = (sheet: CSSStyleSheet, css: string) => {
    // The styles may have been removed before a linked sheet has loaded.
    if (!document.adoptedStyleSheets.includes(sheet)) return;
    // Browsers ignore `@import` in a sheet that a script has created, so each import is loaded as a separate sheet.
    const rest = inRem(css).replace(IMPORTS, (_, url?: string, text?: string, media?: string) => {
      load(url ?? text, media?.trim() ?? '', sheet);
      return '';
    });
    sheet.replaceSync(rest);
    scopeCssRules(sheet, `[data-organiser="${name}"]`);
  };
  const load = (url: string | null | undefined, media: string, before?: CSSStyleSheet) => {
    const href = httpUrl(url);
    // Loads each sheet only once, because sheets that import each other would otherwise load forever.
    if (!href || loadedUrls.has(href)) return;
    loadedUrls.add(href);
    const sheet = addSheet({ baseURL: href, media }, before);
    fetch(href, { credentials: 'omit' })
      .then(async (response) => setStyles(sheet, response.ok ? await response.text() : ''))
      .then(() => host.dispatchEvent(new Event('load')))
      // If the sheet's server doesn't let scripts read it, link it instead. Its styles then apply to the whole app.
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
    else setStyles(addSheet({ media }), element.textContent);
  }

  return () => {
    document.adoptedStyleSheets = document.adoptedStyleSheets.filter((sheet) => !ownSheets.has(sheet));
  };
}
