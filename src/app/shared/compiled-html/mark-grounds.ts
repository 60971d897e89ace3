import { contrastBetween } from '@core/branding/palette';

const COLOR = /rgba?\([^)]*\)/g;
const FAINT = /^rgba.* 0(\.[0-4]\d*)?\)$/;

interface Look {
  text: string;
  link: string;
}

/**
 * Marks the boxes on whose colour the text or the links could not be read. A mark brings colours that can be read there
 * (see the styles of `pv-rich-text`), but those that the organiser has set come first.
 */
export function markGrounds(host: HTMLElement): void {
  // Not by way of `children`: in a form, that may be a field of this name.
  const elements = [host, ...host.querySelectorAll('*')];
  for (const element of elements) {
    element.removeAttribute('data-ground');
    element.removeAttribute('data-lost');
  }

  const looks = Object.entries<Look>({
    event: lookOf(document.body),
    light: { text: 'black', link: 'black' },
    dark: { text: 'white', link: 'white' },
  });
  const page = { ...lookOf(host), color: getComputedStyle(host).color, isOnBox: false, behind: groundsBehind(host) };
  const card = getComputedStyle(host).getPropertyValue('--pv-card-background');
  const seen = new Map<Element | null, typeof page>();
  const marks = new Map<Element, string>();
  const lost = new Set<Element>();

  // All is read before anything is marked, so that the browser works out the styles once.
  for (const element of elements) {
    const style = getComputedStyle(element);
    const { color, backgroundImage } = style;
    const around = seen.get(element.parentElement) ?? page;
    const inherits = color === around.color;
    const own = groundsOf(style);
    // The colours of a picture are not known. If it lies straight on the page, its text is coloured as on a card.
    const grounds = own.length || backgroundImage === 'none' || around.isOnBox ? own : [card];
    const canRead = ({ text, link }: Look) =>
      grounds.every((ground) => contrastBetween(text, ground) >= 4.5 && contrastBetween(link, ground) >= 3);

    let look: Look = { text: inherits ? around.text : color, link: around.link };
    const [mark, readable] = (!canRead(look) && looks.find(([, other]) => canRead(other))) || [];
    if (mark && readable) {
      marks.set(element, mark);
      look = { text: inherits ? readable.text : color, link: readable.link };
    }
    // What is laid over something else may stand on a picture, or on a layer of colour.
    const isLaidOver = style.position !== 'static' || style.gridRowStart !== 'auto';
    const behind = own.length ? own : backgroundImage !== 'none' || isLaidOver ? [] : around.behind;
    if (element !== host && behind.length && behind.every((ground) => isLostOn(ground, color))) lost.add(element);
    seen.set(element, { ...look, color, isOnBox: around.isOnBox || grounds.length > 0, behind });
  }
  for (const element of lost) element.setAttribute('data-lost', '');
  for (const [element, mark] of marks) element.setAttribute('data-ground', mark);
}

function lookOf(element: Element): Look {
  const style = getComputedStyle(element);
  return {
    text: style.color,
    link: style.getPropertyValue('--pv-link-on-card') || style.getPropertyValue('--pv-link-color'),
  };
}

/** A bright colour on white is hard to read, but was chosen. White there was not. */
function isLostOn(ground: string, color: string): boolean {
  const contrast = contrastBetween(color, ground);
  if (contrastBetween(ground, 'black') < contrastBetween(ground, 'white')) return contrast < 2;
  const channels = (color.match(/[\d.]+/g) ?? []).slice(0, 3).map(Number);
  return contrast < 1.5 && Math.max(...channels) - Math.min(...channels) < 30;
}

function groundsBehind(host: Element): string[] {
  for (let box = host.parentElement; box; box = box.parentElement) {
    const style = getComputedStyle(box);
    const own = groundsOf(style);
    if (own.length || style.backgroundImage !== 'none') return own;
  }
  return [];
}

/** The colours behind a box's content, of which a gradient has several. */
function groundsOf({ backgroundColor, backgroundImage }: CSSStyleDeclaration): string[] {
  const visible = (colors: string) => (colors.match(COLOR) ?? []).filter((color) => !FAINT.test(color));
  const ofGradient = visible(backgroundImage);
  return ofGradient.length ? ofGradient : visible(backgroundColor);
}
