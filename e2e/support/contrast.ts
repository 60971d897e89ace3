import type { AppTheme } from '@core/app/app-settings.model';
import { backgroundHidesText } from '@core/app/branding/background-hides-text';
import { themeProperties } from '@core/app/branding/theme-properties';
import type { Page } from '@playwright/test';
import { expect } from './journey';

const LIGHT = { background_color: '#f4f5f9', default_text_color: '#1a1c2b', list_item_background_color: '#ffffff' };

/**
 * Four themes with contrast problems, and a typical theme. Links use the primary colour, so they can be hard to read,
 * too.
 */
const THEMES: Record<string, Partial<AppTheme> & Pick<AppTheme, 'primary_color'>> = {
  'white toolbar': {
    ...LIGHT,
    primary_color: '#ffffff',
    text_on_primary_color: '#1a1c2b',
    accent_color: '#0e7490',
    text_on_accent_color: '#ffffff',
  },
  'all dark': {
    background_color: '#0b0b0f',
    default_text_color: '#f2f2f7',
    list_item_background_color: '#1c1c24',
    primary_color: '#101014',
    text_on_primary_color: '#ffffff',
    accent_color: '#2a2a35',
    text_on_accent_color: '#ffffff',
  },
  yellow: {
    ...LIGHT,
    primary_color: '#ffd500',
    text_on_primary_color: '#1a1c2b',
    accent_color: '#ffd500',
    text_on_accent_color: '#1a1c2b',
  },
  'pale pink, with white cards on black': {
    ...LIGHT,
    background_color: '#15101a',
    primary_color: '#f8c8dc',
    text_on_primary_color: '#3a1020',
    accent_color: '#f8c8dc',
    text_on_accent_color: '#3a1020',
  },
  blue: {
    ...LIGHT,
    primary_color: '#4338ca',
    text_on_primary_color: '#ffffff',
    accent_color: '#0e7490',
    text_on_accent_color: '#ffffff',
  },
};

/** Applies a theme to the page, as the app does when an organiser changes the event's theme. */
async function applyTheme(page: Page, theme: AppTheme): Promise<void> {
  await page.evaluate(
    ([properties, hidden]) => {
      const { style } = document.documentElement;
      for (const [name, value] of Object.entries(properties)) style.setProperty(name, value ?? null);
      document.querySelector('.app__background')?.classList.toggle('app__background--hides-text', hidden);
    },
    [themeProperties(theme), backgroundHidesText(theme)] as const,
  );
}

/** Runs in the page: returns all elements whose text, icon or field border has too little contrast. */
function findLowContrast(): string[] {
  type Colour = [red: number, green: number, blue: number, alpha: number];

  const ON_IMAGES = '.leaflet-container, pv-play-video-overlay';
  const DISABLED = ':disabled, [aria-disabled=true], .button-disabled, [inert]';
  const FIELD = 'textarea, select, input:not([type=checkbox], [type=radio], [type=file], [type=range]), .button-native';

  const canvas = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true });
  const parsed = new Map<string, Colour>();
  const parse = (text: string): Colour => {
    let colour = parsed.get(text);
    if (!colour && canvas) {
      canvas.clearRect(0, 0, 1, 1);
      canvas.fillStyle = text;
      canvas.fillRect(0, 0, 1, 1);
      const [red = 0, green = 0, blue = 0, alpha = 0] = canvas.getImageData(0, 0, 1, 1).data;
      parsed.set(text, (colour = [red, green, blue, alpha / 255]));
    }
    return colour ?? [0, 0, 0, 0];
  };
  const over = (top: Colour, below: Colour): Colour => {
    const mix = (channel: 0 | 1 | 2) => top[channel] * top[3] + below[channel] * (1 - top[3]);
    return [mix(0), mix(1), mix(2), 1];
  };
  const luminance = ([red, green, blue]: Colour) => {
    const linear = (channel: number) =>
      channel <= 10 ? channel / 255 / 12.92 : ((channel / 255 + 0.055) / 1.055) ** 2.4;
    return 0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue) + 0.05;
  };
  const contrast = (one: Colour, other: Colour) => {
    const ratio = luminance(one) / luminance(other);
    return Math.max(ratio, 1 / ratio);
  };

  /** Returns the parent in the flattened tree, which can also be a slot or the host of a shadow root. */
  const parentOf = (element: Element): Element | null =>
    element.assignedSlot ?? element.parentElement ?? (element.getRootNode() as Partial<ShadowRoot>).host ?? null;
  const isWithin = (element: Element | null, selector: string): boolean =>
    !!element && (element.matches(selector) || isWithin(parentOf(element), selector));

  const backgrounds = new Map<Element, Colour | undefined>();
  /** Returns the colour behind an element's content, or `undefined` for an image. */
  const backgroundOf = (element: Element | null): Colour | undefined => {
    if (!element) return [255, 255, 255, 1];
    if (!backgrounds.has(element)) {
      const { backgroundColor, backgroundImage } = getComputedStyle(element);
      const own = parse(backgroundColor);
      const below = own[3] === 1 ? own : backgroundOf(parentOf(element));
      backgrounds.set(element, backgroundImage === 'none' && below ? over(own, below) : undefined);
    }
    return backgrounds.get(element);
  };

  const inspect = (element: Element): string[] => {
    const nodes = element instanceof HTMLSlotElement ? element.assignedNodes() : [...element.childNodes];
    const hasText = !element.shadowRoot && nodes.some((node) => node instanceof Text && node.data.trim());
    const isField = element.matches(FIELD);
    if (!hasText && !isField) return [];

    const style = getComputedStyle(element);
    const { width, height } =
      (style.display === 'contents' ? parentOf(element) : element)?.getBoundingClientRect() ?? {};
    const isSeen = element.checkVisibility({ opacityProperty: true, visibilityProperty: true });
    if (!isSeen && style.display !== 'contents') return [];
    if (!width || !height || width < 2 || height < 2 || isWithin(element, `${ON_IMAGES}, ${DISABLED}`)) return [];

    const isIcon = element.matches('.material-icons, .material-icons-outlined');
    const size = parseFloat(style.fontSize);
    const isLarge = size >= 24 || (size > 18.6 && Number(style.fontWeight) >= 600);
    const border = isField && parseFloat(style.borderTopWidth) > 0 ? parse(style.borderTopColor) : undefined;
    const checks = [
      hasText
        ? { colour: parse(style.color), background: backgroundOf(element), minimum: isIcon || isLarge ? 3 : 4.5 }
        : undefined,
      border?.[3] ? { colour: border, background: backgroundOf(parentOf(element)), minimum: 3 } : undefined,
    ];
    return checks.flatMap((check) => {
      if (!check?.background) return [];
      const ratio = contrast(over(check.colour, check.background), check.background);
      return ratio < check.minimum ? `${ratio.toFixed(2)}: ${element.outerHTML.slice(0, 160)}` : [];
    });
  };

  const walk = (root: Document | ShadowRoot): string[] => {
    // Finish colour transitions, such as those of Ionic's buttons, to measure the final colours.
    for (const animation of root.getAnimations()) if (animation instanceof CSSTransition) animation.finish();
    return [...root.querySelectorAll('*')].flatMap((element) => [
      ...(element.shadowRoot ? walk(element.shadowRoot) : []),
      ...inspect(element),
    ]);
  };
  return walk(document);
}

/**
 * Fails if any text has too little contrast in one of the `THEMES`. Also checks icons and the borders of fields, which
 * axe ignores.
 */
export async function expectContrastInAllThemes(page: Page, theme: AppTheme): Promise<void> {
  for (const [name, colours] of Object.entries(THEMES)) {
    await applyTheme(page, { ...theme, ...colours, link_color: colours.primary_color });
    await expect
      .poll(() => page.evaluate(findLowContrast), { message: `too little contrast in ${name}`, timeout: 5000 })
      .toEqual([]);
  }
  await applyTheme(page, theme);
}
