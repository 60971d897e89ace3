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

/** The value of `background` that selects the event's own image. */
export const EVENT_BACKGROUND_NAME = 'app';

export function businessCardBackgroundUrl(name: string): string {
  return `assets/images/business-cards/${name}.svg`;
}

/** Returns the image URL of a built-in background, and any other value unchanged. */
export function resolveBackgroundUrl(background: string | null): string | null {
  return background && BUILT_IN_BACKGROUNDS.includes(background) ? businessCardBackgroundUrl(background) : background;
}

export function cardStyles(design: BusinessCardDesign, eventBackground: string | null) {
  const { custom_card_color, custom_background, background } = design;
  const image =
    custom_background || (background === EVENT_BACKGROUND_NAME ? eventBackground : resolveBackgroundUrl(background));
  const textColor = cssColor(design.custom_text_color);
  // The default text is white, so it needs a dark background if there is no image.
  const defaultColor = textColor ? 'var(--pv-card-background)' : '#2f2f2f';
  return {
    'background-color': cssColor(custom_card_color) ?? defaultColor,
    'background-image': cssUrl(custom_card_color ? null : image),
    color: textColor ?? 'white',
  };
}
