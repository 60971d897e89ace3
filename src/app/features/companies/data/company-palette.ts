import { generatePalette, generatePaletteCssProperties } from '@core/branding/palette';
import type { Company } from './company.model';

/** The theme properties that a company overrides on its page. A colour without its text colour overrides nothing. */
export function companyPalette(company: Company | undefined): Record<string, string> {
  return {
    ...paletteProperties('--pv-primary-color', company?.primary_color, company?.text_on_primary_color),
    ...paletteProperties('--pv-accent-color', company?.accent_color, company?.text_on_accent_color),
  };
}

function paletteProperties(prefix: string, color?: string | null, textColor?: string | null) {
  return color && textColor ? generatePaletteCssProperties(prefix, generatePalette(color, textColor)) : {};
}
