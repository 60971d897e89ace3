import { contrastBetween } from '@core/app/branding/palette';

const COLOR = /\b(?:rgba?|color|(?:ok)?l(?:ab|ch))\([^)]*\)/g;
const ALMOST_TRANSPARENT = /^rgba.* 0(\.[0-4]\d*)?\)$/;
/** Matches background colours that are mostly transparent, but still make white text visible on a white page. */
const TRANSLUCENT = / 0\.[2-4]\d*\)/;
const IMAGE_ELEMENTS = 'img, video, canvas, svg, iframe, embed, object';

interface TextColors {
  text: string;
  link: string;
}

/**
 * Sets `data-ground` on each element whose background makes the text or the links unreadable. The attribute applies
 * readable colours (see `_rich-text.scss`), except where the organiser has set a colour.
 *
 * Sets `data-lost` on invisible text, such as black text that was pasted into an event with dark cards. The text then
 * has the colour of the text around it. The attribute's value is the text's original colour, which the next call checks
 * again, for example after a phone is rotated. The attribute stays in place during this check, because removing it
 * first would make the browser restyle the text twice. Set `isRestyled` if the styles may have changed, to discard the
 * stored colours.
 */
export function fixTextContrast(host: HTMLElement, isRestyled = false): void {
  // Don't use `children`: in a form, a field named "children" replaces this property.
  const elements = [host, ...host.querySelectorAll('*')];
  for (const element of elements) {
    element.removeAttribute('data-ground');
    if (isRestyled) element.removeAttribute('data-lost');
  }

  const schemes = Object.entries<TextColors>({
    event: textColorsOf(document.body),
    light: { text: 'black', link: 'black' },
    dark: { text: 'white', link: 'white' },
  });
  const { color } = getComputedStyle(host);
  const card = getComputedStyle(host).getPropertyValue('--pv-card-background');
  const parentColors = {
    computedColor: color,
    color,
    isLost: false,
    isOnBox: false,
    behind: nearestBackgroundColors(host.parentElement, card),
  };
  const page = { ...textColorsOf(host), ...parentColors };
  const colorsByElement = new Map<Element | null, typeof page>();
  const schemeByElement = new Map<Element, string>();
  const invisibleText = new Map<Element, string>();
  const inlineColors = new Map<Element, string>();
  const overlapsLayer = createOverlapCheck(elements);
  // Caches the results, because even long HTML has only a few different colours.
  const verdicts = new Map<string, boolean>();
  const isInvisible = (color: string, behind: string[]) => {
    const key = [color, ...behind].join();
    const verdict = verdicts.get(key) ?? isInvisibleOn(behind, color);
    verdicts.set(key, verdict);
    return verdict;
  };

  // Reads all styles before marking any element, so that the browser computes them only once.
  for (const element of elements) {
    const style = getComputedStyle(element);
    const { color: computedColor, backgroundImage } = style;
    const parentColors = colorsByElement.get(element.parentElement) ?? page;
    const inherits = computedColor === parentColors.computedColor;
    const color = element.getAttribute('data-lost') ?? (inherits ? parentColors.color : computedColor);
    const own = backgroundColorsOf(style);

    const behind = drawsBehindText(element, style) ? [] : own.length ? own : parentColors.behind;
    const isLost =
      !own.length &&
      (color !== parentColors.color || parentColors.isLost) &&
      isInvisible(color, behind) &&
      !mayKeepColor(element, style, page.link) &&
      !overlapsLayer(element);
    if (isLost) invisibleText.set(element, color);

    // The colours of a background image are unknown, so this assumes the card's colour. But inside a coloured box, it
    // treats the text as readable.
    const backgrounds = own.length || backgroundImage === 'none' || parentColors.isOnBox ? own : [card];
    const canRead = ({ text, link }: TextColors) =>
      backgrounds.every(
        (background) => contrastBetween(text, background) >= 4.5 && contrastBetween(link, background) >= 3,
      );

    // Text that inherits the colour of invisible text may itself be readable, because it is in front of an image. It
    // then keeps the inherited colour.
    const isKept = inherits && parentColors.isLost && !isLost && !backgrounds.length;
    if (isKept) inlineColors.set(element, color);

    const takesColor = isLost || (inherits && !isKept);
    let textColors: TextColors = { text: takesColor ? parentColors.text : color, link: parentColors.link };
    const [mark, readable] = (!canRead(textColors) && schemes.find(([, other]) => canRead(other))) || [];
    if (mark && readable) {
      schemeByElement.set(element, mark);
      textColors = { text: takesColor ? readable.text : color, link: readable.link };
    }
    colorsByElement.set(element, {
      ...textColors,
      computedColor,
      color,
      isLost,
      isOnBox: parentColors.isOnBox || backgrounds.length > 0,
      behind,
    });
  }

  for (const element of elements) {
    const color = invisibleText.get(element);
    if (color === undefined) element.removeAttribute('data-lost');
    else if (!element.hasAttribute('data-lost')) element.setAttribute('data-lost', color);
  }
  // Removes `!important` from inline colours, because it would override the style for `data-lost`.
  for (const [element, color] of invisibleText)
    if (element.matches('[style*="!important" i]')) inlineColors.set(element, color);
  for (const [element, color] of inlineColors) if (element instanceof HTMLElement) element.style.color = color;
  for (const [element, mark] of schemeByElement) element.setAttribute('data-ground', mark);
}

function textColorsOf(element: Element): TextColors {
  const style = getComputedStyle(element);
  return {
    text: style.color,
    link: style.getPropertyValue('--pv-link-on-card') || style.getPropertyValue('--pv-link-color'),
  };
}

/** Returns false if `backgrounds` is empty, which means that the colours behind the text are unknown. */
function isInvisibleOn(backgrounds: string[], text: string): boolean {
  const color = toRgb(text);
  return (
    backgrounds.length > 0 &&
    !ALMOST_TRANSPARENT.test(color) &&
    backgrounds.every((background) => {
      const contrast = contrastBetween(color, background);
      if (!isLight(background)) return contrast < 2;
      // On a light background, treats a bright colour such as yellow as a deliberate choice, but not white or grey.
      const channels = (color.match(/[\d.]+/g) ?? []).slice(0, 3).map(Number);
      return contrast < 1.5 && Math.max(...channels) - Math.min(...channels) < 30;
    })
  );
}

const isLight = (color: string) => contrastBetween(color, 'black') > contrastBetween(color, 'white');

/** Returns whether an element's text may keep its colour even if it seems invisible. */
function mayKeepColor(element: Element, style: CSSStyleDeclaration, link: string): boolean {
  const { color, mixBlendMode, textShadow, webkitTextStrokeWidth } = style;
  // A shadow, an outline or a blend mode can make text readable even in the colour of its background.
  if (textShadow !== 'none' || parseFloat(webkitTextStrokeWidth) > 0 || mixBlendMode !== 'normal') return true;
  // If a link in the default colour is unreadable, `fixTextContrast` sets `data-ground`, which changes the link's
  // colour.
  if (element.matches('a') && contrastBetween(color, link) === 1) return true;
  // Text that consists only of dots adds space between lines, so it may stay invisible.
  return /^[\s.]+$/.test(element.textContent);
}

/** Returns whether a box draws something of unknown colours behind its text, such as an image. */
function drawsBehindText(box: Element, style: CSSStyleDeclaration): boolean {
  const { backgroundColor, backgroundImage, borderImageSource, boxShadow, position } = style;
  if (backgroundImage.includes('url(') || TRANSLUCENT.test(backgroundColor + backgroundImage)) return true;
  if (borderImageSource !== 'none' || boxShadow.includes('inset')) return true;
  return (
    position !== 'static' && ['::before', '::after'].some((part) => getComputedStyle(box, part).position === 'absolute')
  );
}

/**
 * Returns a function that checks whether an element's text overlaps an image or coloured box that doesn't contain the
 * element.
 */
function createOverlapCheck(elements: Element[]): (element: Element) => boolean {
  let layers: { layer: Element; places: DOMRect[] }[] | undefined;
  return (element) => {
    if (isHidden(element)) return !element.hasAttribute('data-lost') && mayOverlapImage(element);
    layers ??= elements.filter(isColored).map((layer) => ({ layer, places: [...layer.getClientRects()] }));
    const lines = layers.length ? lineBoxesOf(element) : [];
    return lines.some((line) =>
      layers?.some(({ layer, places }) => !layer.contains(element) && places.some((place) => isBehind(place, line))),
    );
  };
}

const isHidden = (element: Element) => element.getClientRects().length === 0;

/**
 * A hidden element has no position yet, so this is a guess. An absolutely positioned element next to an image, such as
 * the text of a slide, may overlap the image. But text in the normal flow, such as an answer that unfolds below its
 * question, doesn't.
 */
function mayOverlapImage(hidden: Element): boolean {
  for (let box: Element | null = hidden; box && isHidden(box); box = box.parentElement)
    if (getComputedStyle(box).position === 'absolute') return !!box.parentElement?.querySelector(IMAGE_ELEMENTS);
  return false;
}

function isColored(element: Element): boolean {
  const style = getComputedStyle(element);
  return element.matches(IMAGE_ELEMENTS) || style.backgroundImage !== 'none' || backgroundColorsOf(style).length > 0;
}

function lineBoxesOf(element: Element): DOMRect[] {
  const range = document.createRange();
  return [...element.childNodes].flatMap((node) => {
    if (!(node instanceof Text)) return [];
    range.selectNode(node);
    return [...range.getClientRects()];
  });
}

/** Whether `place` overlaps `line` by more than neighbouring boxes usually do. */
function isBehind(place: DOMRect, line: DOMRect): boolean {
  const height = Math.min(place.bottom, line.bottom) - Math.max(place.top, line.top);
  return height > line.height / 2 && Math.min(place.right, line.right) - Math.max(place.left, line.left) > 2;
}

/** Returns the colours of the nearest background, or an empty array if they are unknown, such as those of an image. */
export function nearestBackgroundColors(innermost: Element | null, card: string): string[] {
  for (let box = innermost; box; box = box.parentElement) {
    const style = getComputedStyle(box);
    const own = backgroundColorsOf(style);
    if (style.backgroundImage.includes('url(')) return [];
    if (own.length) return own;
    // A modal's background has the colour of a card. The element with this background is in the modal's shadow DOM,
    // which this loop doesn't reach.
    if (box.matches('ion-modal')) return [card];
  }
  return [];
}

/** Returns several colours for a gradient, and an empty array for a transparent background. */
function backgroundColorsOf({ backgroundColor, backgroundImage }: CSSStyleDeclaration): string[] {
  const visible = (colors: string) =>
    (colors.match(COLOR) ?? []).map(toRgb).filter((color) => !ALMOST_TRANSPARENT.test(color));
  const ofGradient = visible(backgroundImage);
  return ofGradient.length ? ofGradient : visible(backgroundColor);
}

/** Converts newer colour formats, such as `oklch()`, by drawing a pixel on a canvas. */
function toRgb(color: string): string {
  const canvas = color.startsWith('rgb') ? undefined : new OffscreenCanvas(1, 1).getContext('2d');
  if (!canvas) return color;
  canvas.fillStyle = color;
  canvas.fillRect(0, 0, 1, 1);
  const [red, green, blue, alpha = 0] = canvas.getImageData(0, 0, 1, 1).data;
  return `rgba(${red}, ${green}, ${blue}, ${alpha / 255})`;
}
