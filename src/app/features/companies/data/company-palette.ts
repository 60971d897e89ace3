import type { AppTheme } from '@core/app/app-settings.model';
import { generatePalette, generatePaletteCssProperties, type ColorText } from '@core/app/branding/palette';
import { colorsOnCard } from '@core/app/branding/theme-properties';
import type { Company } from './company.model';

/**
 * Returns the theme properties that a company overrides on its page. Ignores a colour if the company has set no text
 * colour for it.
 */
export function companyPalette(
  company: Company | undefined,
  theme: AppTheme | null | undefined,
): Record<string, ColorText> {
  const properties = (name: string, color?: string | null, textColor?: string | null) =>
    color && textColor && theme
      ? {
          ...generatePaletteCssProperties(`--pv-${name}-color`, generatePalette(color, textColor)),
          ...colorsOnCard(theme, { [name]: color }),
        }
      : {};
  return {
    ...properties('primary', company?.primary_color, company?.text_on_primary_color),
    ...properties('accent', company?.accent_color, company?.text_on_accent_color),
  };
}
