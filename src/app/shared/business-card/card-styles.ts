import { cssColor } from '@core/app/branding/css-color';
import { cssUrl } from '@core/content/links/css-url';
import type { BusinessCardDesign } from './business-card-design.model';

export const BusinessCardBackgroundEnum = {
  Teal: 'teal',
  Navy: 'navy',
  Blue: 'blue',
  Purple: 'purple',
  Red: 'red',
} as const;
export const BUILT_IN_BACKGROUNDS: readonly string[] = Object.values(BusinessCardBackgroundEnum);

/** The `background` that stands for the event's own image. */
export const EVENT_BACKGROUND_NAME = 'app';

export function businessCardBackgroundUrl(name: string): string {
  return `assets/images/business-cards/${name}.svg`;
}

/** The asset of a built-in name; anything else as it is. */
export function resolveBackgroundUrl(background: string | null): string | null {
  return background && BUILT_IN_BACKGROUNDS.includes(background) ? businessCardBackgroundUrl(background) : background;
}

/** The styles that paint a card of any size. */
export function cardStyles(design: BusinessCardDesign, eventBackground: string | null) {
  const { custom_card_color, custom_background, background } = design;
  const image =
    custom_background || (background === EVENT_BACKGROUND_NAME ? eventBackground : resolveBackgroundUrl(background));
  const textColor = cssColor(design.custom_text_color);
  // Without a dark ground the default white text would vanish wherever there is no image.
  const ground = textColor ? 'var(--pv-card-background)' : '#2f2f2f';
  return {
    'background-color': cssColor(custom_card_color) ?? ground,
    'background-image': cssUrl(custom_card_color ? null : image),
    color: textColor ?? 'white',
  };
}
