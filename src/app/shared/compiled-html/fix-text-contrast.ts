import { contrastBetween } from '@core/app/branding/palette';

const COLOR = /\b(?:rgba?|color|(?:ok)?l(?:ab|ch))\([^)]*\)/g;
const FAINT = /^rgba.* 0(\.[0-4]\d*)?\)$/;
/** Too faint for a ground, but enough to tell white words from a white page. */
const VEIL = / 0\.[2-4]\d*\)/;
const PICTURES = 'img, video, canvas, svg, iframe, embed, object';

interface Look {
  text: string;
  link: string;
}

/**
 * Marks the boxes on whose colour the text or the links could not be read. A mark brings colours that can be read there
 * (see the styles of `pv-rich-text`), but those that the organiser has set come first.
 *
 * Text that has vanished, such as black text that was pasted into a dark event, takes the colour around it. Its mark notes the
 * colour that it had, and so stays in place while all is looked at again: at each turn of a phone, a long text would otherwise be
 * coloured twice. If the styles themselves may have changed, `isRestyled` forgets these notes.
 */
export function fixTextContrast(host: HTMLElement, isRestyled = false): void {
  // Not by way of `children`: in a form, that may be a field of this name.
  const elements = [host, ...host.querySelectorAll('*')];
  for (const element of elements) {
    element.removeAttribute('data-ground');
    if (isRestyled) element.removeAttribute('data-lost');
  }

  const looks = Object.entries<Look>({
    event: lookOf(document.body),
    light: { text: 'black', link: 'black' },
    dark: { text: 'white', link: 'white' },
  });
  const { color } = getComputedStyle(host);
  const card = getComputedStyle(host).getPropertyValue('--pv-card-background');
  const around = {
    shown: color,
    color,
    isLost: false,
    isOnBox: false,
    behind: nearestBackgroundColors(host.parentElement, card),
  };
  const page = { ...lookOf(host), ...around };
  const seen = new Map<Element | null, typeof page>();
  const marks = new Map<Element, string>();
  const lost = new Map<Element, string>();
  const kept = new Map<Element, string>();
  const isLaidOver = layersOf(elements);
  // A long text has few colours.
  const verdicts = new Map<string, boolean>();
  const vanishes = (color: string, behind: string[]) => {
    const key = [color, ...behind].join();
    const verdict = verdicts.get(key) ?? isLostOn(behind, color);
    verdicts.set(key, verdict);
    return verdict;
  };

  // All is read before anything is marked, so that the browser works out the styles once.
  for (const element of elements) {
    const style = getComputedStyle(element);
    const { color: shown, backgroundImage } = style;
    const around = seen.get(element.parentElement) ?? page;
    const inherits = shown === around.shown;
    const color = element.getAttribute('data-lost') ?? (inherits ? around.color : shown);
    const own = groundsOf(style);

    const behind = drawsLayer(element, style) ? [] : own.length ? own : around.behind;
    const isLost =
      !own.length &&
      (color !== around.color || around.isLost) &&
      vanishes(color, behind) &&
      !isMeantSo(element, style, page.link) &&
      !isLaidOver(element);
    if (isLost) lost.set(element, color);

    // The colours of a picture are not known. If it lies straight on the page, its text is coloured as on a card.
    const grounds = own.length || backgroundImage === 'none' || around.isOnBox ? own : [card];
    const canRead = ({ text, link }: Look) =>
      grounds.every((ground) => contrastBetween(text, ground) >= 4.5 && contrastBetween(link, ground) >= 3);

    // What has vanished around a picture has not in front of it.
    const isKept = inherits && around.isLost && !isLost && !grounds.length;
    if (isKept) kept.set(element, color);

    const takesColor = isLost || (inherits && !isKept);
    let look: Look = { text: takesColor ? around.text : color, link: around.link };
    const [mark, readable] = (!canRead(look) && looks.find(([, other]) => canRead(other))) || [];
    if (mark && readable) {
      marks.set(element, mark);
      look = { text: takesColor ? readable.text : color, link: readable.link };
    }
    seen.set(element, { ...look, shown, color, isLost, isOnBox: around.isOnBox || grounds.length > 0, behind });
  }

  for (const element of elements) {
    const color = lost.get(element);
    if (color === undefined) element.removeAttribute('data-lost');
    else if (!element.hasAttribute('data-lost')) element.setAttribute('data-lost', color);
  }
  // Its own priority would outweigh the mark.
  for (const [element, color] of lost) if (element.matches('[style*="!important" i]')) kept.set(element, color);
  for (const [element, color] of kept) if (element instanceof HTMLElement) element.style.color = color;
  for (const [element, mark] of marks) element.setAttribute('data-ground', mark);
}

function lookOf(element: Element): Look {
  const style = getComputedStyle(element);
  return {
    text: style.color,
    link: style.getPropertyValue('--pv-link-on-card') || style.getPropertyValue('--pv-link-color'),
  };
}

/** Without any ground, it is not known what lies behind. */
function isLostOn(grounds: string[], text: string): boolean {
  const color = inRgb(text);
  return (
    grounds.length > 0 &&
    !FAINT.test(color) &&
    grounds.every((ground) => {
      const contrast = contrastBetween(color, ground);
      if (!isLight(ground)) return contrast < 2;
      // A bright colour on white is hard to read, but was chosen. White there was not.
      const channels = (color.match(/[\d.]+/g) ?? []).slice(0, 3).map(Number);
      return contrast < 1.5 && Math.max(...channels) - Math.min(...channels) < 30;
    })
  );
}

const isLight = (color: string) => contrastBetween(color, 'black') > contrastBetween(color, 'white');

function isMeantSo(element: Element, style: CSSStyleDeclaration, link: string): boolean {
  const { color, mixBlendMode, textShadow, webkitTextStrokeWidth } = style;
  // Such text can be read on its own colour, too.
  if (textShadow !== 'none' || parseFloat(webkitTextStrokeWidth) > 0 || mixBlendMode !== 'normal') return true;
  // The box's mark sees to the colour of its links.
  if (element.matches('a') && contrastBetween(color, link) === 1) return true;
  // A dot in the colour of the page only keeps lines apart.
  return /^[\s.]+$/.test(element.textContent);
}

/** Whether a box draws more behind its words than its ground, such as a picture, of which the colours are not known. */
function drawsLayer(box: Element, style: CSSStyleDeclaration): boolean {
  const { backgroundColor, backgroundImage, borderImageSource, boxShadow, position } = style;
  if (backgroundImage.includes('url(') || VEIL.test(backgroundColor + backgroundImage)) return true;
  if (borderImageSource !== 'none' || boxShadow.includes('inset')) return true;
  return (
    position !== 'static' && ['::before', '::after'].some((part) => getComputedStyle(box, part).position === 'absolute')
  );
}

/** Tells whether an element's own words lie over a picture or a coloured box that they are no part of, as titles may do. */
function layersOf(elements: Element[]): (element: Element) => boolean {
  let layers: { layer: Element; places: DOMRect[] }[] | undefined;
  return (element) => {
    if (isHidden(element)) return !element.hasAttribute('data-lost') && mayLieOver(element);
    layers ??= elements.filter(isColored).map((layer) => ({ layer, places: [...layer.getClientRects()] }));
    const lines = layers.length ? linesOf(element) : [];
    return lines.some((line) =>
      layers?.some(({ layer, places }) => !layer.contains(element) && places.some((place) => isBehind(place, line))),
    );
  };
}

const isHidden = (element: Element) => element.getClientRects().length === 0;

/**
 * What only a tap or the pointer brings into view has no place yet. Words on the next slide may then lie over a picture, but
 * not the answer below a question.
 */
function mayLieOver(hidden: Element): boolean {
  for (let box: Element | null = hidden; box && isHidden(box); box = box.parentElement)
    if (getComputedStyle(box).position === 'absolute') return !!box.parentElement?.querySelector(PICTURES);
  return false;
}

function isColored(element: Element): boolean {
  const style = getComputedStyle(element);
  return element.matches(PICTURES) || style.backgroundImage !== 'none' || groundsOf(style).length > 0;
}

function linesOf(element: Element): DOMRect[] {
  const range = document.createRange();
  return [...element.childNodes].flatMap((node) => {
    if (!(node instanceof Text)) return [];
    range.selectNode(node);
    return [...range.getClientRects()];
  });
}

/** Neighbours may touch. */
function isBehind(place: DOMRect, line: DOMRect): boolean {
  const height = Math.min(place.bottom, line.bottom) - Math.max(place.top, line.top);
  return height > line.height / 2 && Math.min(place.right, line.right) - Math.max(place.left, line.left) > 2;
}

/** The colours of the first of these boxes, from within, that has any. */
export function nearestBackgroundColors(innermost: Element | null, card: string): string[] {
  for (let box = innermost; box; box = box.parentElement) {
    const style = getComputedStyle(box);
    const own = groundsOf(style);
    if (style.backgroundImage.includes('url(')) return [];
    if (own.length) return own;
    // Its colour is that of a part within it.
    if (box.matches('ion-modal')) return [card];
  }
  return [];
}

/** The colours behind a box's content, of which a gradient has several. */
function groundsOf({ backgroundColor, backgroundImage }: CSSStyleDeclaration): string[] {
  const visible = (colors: string) => (colors.match(COLOR) ?? []).map(inRgb).filter((color) => !FAINT.test(color));
  const ofGradient = visible(backgroundImage);
  return ofGradient.length ? ofGradient : visible(backgroundColor);
}

/** Newer ways to write a colour, as many websites have them, are read by the browser alone. */
function inRgb(color: string): string {
  const canvas = color.startsWith('rgb') ? undefined : new OffscreenCanvas(1, 1).getContext('2d');
  if (!canvas) return color;
  canvas.fillStyle = color;
  canvas.fillRect(0, 0, 1, 1);
  const [red, green, blue, alpha = 0] = canvas.getImageData(0, 0, 1, 1).data;
  return `rgba(${red}, ${green}, ${blue}, ${alpha / 255})`;
}
