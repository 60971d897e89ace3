import type { AppTheme } from '../app-settings.model';
import {
  determineShade,
  generatePalette,
  generatePaletteCssProperties,
  generateSteppedPalette,
  legibleColor,
  toChannels,
  toHexText,
  type ColorText,
} from './palette';

export function sidebarTextColor(theme: AppTheme): string {
  return theme.sidebar_text_color || theme.text_on_primary_color;
}

/**
 * Returns legible versions of colours for text, icons and lines on the event's cards. If a colour is legible already,
 * its value is `initial`. The styles then fall back to properties such as `--pv-link-color`, which the event's own
 * style sheet may change.
 */
export function colorsOnCard(theme: AppTheme, colors: Record<string, ColorText>): Record<string, ColorText> {
  const card = theme.list_item_background_color;
  return Object.fromEntries(
    Object.entries(colors).map(([name, color]) => {
      const legible = legibleColor(color, card, theme.background_color || card);
      return [`--pv-${name}-on-card`, color && (legible === toHexText(color) ? 'initial' : legible)];
    }),
  );
}

export function themeProperties(theme: AppTheme): Record<string, ColorText> {
  const palette = (name: string, color: string, contrast: string) =>
    generatePaletteCssProperties(`--pv-${name}-color`, generatePalette(color, contrast));
  const card = theme.list_item_background_color;

  return {
    ...palette('primary', theme.primary_color, theme.text_on_primary_color),
    ...palette('accent', theme.accent_color, theme.text_on_accent_color),
    ...palette('sidebar', theme.sidebar_background_color || theme.primary_color, sidebarTextColor(theme)),
    ...palette('success', theme.success_color, card),
    ...palette('info', theme.info_color, card),
    ...palette('warn', theme.warn_color, theme.text_on_warn_color),
    '--pv-text-on-primary-color': theme.text_on_primary_color,
    '--pv-text-on-accent-color': theme.text_on_accent_color,
    '--pv-text-on-sidebar-color': sidebarTextColor(theme),
    '--pv-text-on-warn-color': theme.text_on_warn_color,
    '--pv-background-color': theme.background_color,
    '--pv-default-text-color': theme.default_text_color,
    '--pv-default-text-color-rgb': toChannels(theme.default_text_color),
    '--pv-link-color': theme.link_color,
    '--pv-card-background': card,
    '--pv-card-shade': determineShade(card),
    ...colorsOnCard(theme, {
      primary: theme.primary_color,
      accent: theme.accent_color,
      success: theme.success_color,
      info: theme.info_color,
      warn: theme.warn_color,
      link: theme.link_color,
    }),
    ...generateSteppedPalette(card, theme.default_text_color),
  };
}
