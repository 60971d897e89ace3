import { colord, type Colord } from 'colord';

/** Any CSS colour. A missing or invalid colour counts as black. */
export type ColorText = string | null | undefined;

export type ColorShade = 'light' | 'dark';

export interface Palette {
  base: string;
  baseRgb: string;
  contrast: string;
  contrastRgb: string;
  shade: string;
  tint: string;
}

const STEP_COUNT = 19;

export function generatePalette(color: ColorText, contrastColor: ColorText): Palette {
  return {
    base: toHex(parse(color)),
    baseRgb: toChannels(color),
    contrast: toHex(parse(contrastColor)),
    contrastRgb: toChannels(contrastColor),
    shade: toHex(scaleLightness(parse(color), 0.9)),
    tint: toHex(scaleLightness(parse(color), 1.3)),
  };
}

export function generatePaletteCssProperties(name: string, palette: Palette): Record<string, string> {
  return {
    [name]: palette.base,
    [`${name}-rgb`]: palette.baseRgb,
    [`${name}-contrast`]: palette.contrast,
    [`${name}-contrast-rgb`]: palette.contrastRgb,
    [`${name}-shade`]: palette.shade,
    [`${name}-tint`]: palette.tint,
  };
}

/** Returns Ionic's step colours: the background with a share of the text colour, from 40 % (step 50) to 95 % (950). */
export function generateSteppedPalette(background: ColorText, text: ColorText): Record<string, string> {
  const near = parse(background).toRgb();
  const far = parse(text).toRgb();
  return Object.fromEntries(
    Array.from({ length: STEP_COUNT }, (_, index) => {
      const weight = 0.4 + (index * 0.55) / (STEP_COUNT - 1);
      const mix = (channel: 'r' | 'g' | 'b') => near[channel] + (far[channel] - near[channel]) * weight;
      return [`--ion-color-step-${(index + 1) * 50}`, toHex(colord({ r: mix('r'), g: mix('g'), b: mix('b') }))];
    }),
  );
}

export function determineShade(color: ColorText): ColorShade {
  const { r, g, b } = parse(color).toRgb();
  return r * 299 + g * 587 + b * 114 < 128_000 ? 'dark' : 'light';
}

export const toHexText = (color: ColorText): string => toHex(parse(color));

export function toChannels(color: ColorText): string {
  const { r, g, b } = parse(color).toRgb();
  return [r, g, b].join(',');
}

/**
 * Returns the colour, made darker or lighter if it isn't legible on a card. If possible, the result is also visible on
 * the page around the card.
 */
export function legibleColor(color: ColorText, card: ColorText, page = card): string {
  const { r, g, b } = parse(color).toRgb();
  const isGrey = Math.max(r, g, b) - Math.min(r, g, b) < 24;
  // Each row has the minimum contrast with the card, the minimum contrast with the page, and the largest share of black
  // or white that may be mixed in. The first row that can be met is used. Greys need more contrast, because a faint
  // grey would look like a disabled button.
  const requirements = [
    [4.5, 3, 0],
    [isGrey ? 12 : 5.2, 3, 1],
    [5.2, 3, 1],
    [5.2, 1, 1],
  ] as const;
  for (const [onCard, onPage, maxWeight] of requirements) {
    for (let weight = 0; weight <= maxWeight; weight += 0.05) {
      for (const end of [0, 255]) {
        const mix = (channel: number) => channel + (end - channel) * weight;
        const mixed = colord({ r: mix(r), g: mix(g), b: mix(b) });
        if (contrastOf(mixed, parse(card)) >= onCard && contrastOf(mixed, parse(page)) >= onPage) return toHex(mixed);
      }
    }
  }
  return determineShade(card) === 'dark' ? '#FFFFFF' : '#000000';
}

export function contrastBetween(one: ColorText, other: ColorText): number {
  return contrastOf(parse(one), parse(other));
}

/** Returns the contrast ratio as defined by WCAG, from 1 to 21. */
function contrastOf(one: Colord, other: Colord): number {
  const ratio = luminance(one) / luminance(other);
  return Math.max(ratio, 1 / ratio);
}

function luminance(color: Colord): number {
  const { r, g, b } = color.toRgb();
  const light = (channel: number) => ((channel / 255 + 0.055) / 1.055) ** 2.4;
  return 0.05 + 0.2126 * light(r) + 0.7152 * light(g) + 0.0722 * light(b);
}

function parse(color: ColorText): Colord {
  const text = color ?? '';
  return colord(/^[a-z]+$/i.test(text) ? valueOfName(text) : text).alpha(1);
}

function toHex(color: Colord): string {
  return color.toHex().toUpperCase();
}

function scaleLightness(color: Colord, factor: number): Colord {
  // Calculates the lightness from RGB, because `colord` rounds its HSL values to integers.
  const { r, g, b } = color.toRgb();
  const lightness = (Math.max(r, g, b) + Math.min(r, g, b)) / 510;
  return color.lighten(lightness * (factor - 1));
}

/**
 * Converts a colour's name to its hexadecimal value: "navy" to "#000080". A canvas does this, so the app needs no list
 * of colour names.
 */
function valueOfName(name: string): string {
  const context = document.createElement('canvas').getContext('2d');
  if (!context) return '';
  context.fillStyle = name;
  return context.fillStyle;
}
