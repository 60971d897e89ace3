import { cssColor } from '@core/app/branding/css-color';
import { contrastBetween, determineShade, legibleColor, type ColorText } from '@core/app/branding/palette';
import type { SessionListItem } from './session.model';

export type SessionColours = Pick<SessionListItem, 'list_row_bk_colour' | 'list_row_text_colour'>;

/** A contrast ratio. Text with a lower ratio is hardly visible. */
const MIN_CONTRAST = 2;

/**
 * Returns the organiser's colours for a session. `undefined` means the theme's colour. Adds a legible text colour if
 * only the background is set. Adds a background if only the text colour is set and the theme's background would hide
 * the text.
 */
export function sessionColours(
  session: SessionColours | null | undefined,
  themeBackground: ColorText,
): { background?: string; text?: string } {
  const text = cssColor(session?.list_row_text_colour);
  const background =
    cssColor(session?.list_row_bk_colour) ??
    (text && contrastBetween(text, themeBackground) < MIN_CONTRAST ? legibleColor(themeBackground, text) : undefined);
  return { background, text: text ?? (background && textColourOn(background)) };
}

interface ChipColours {
  background?: string;
  color?: string;
}

/** Caches the colours by background, because an agenda shows the same few tracks on many cards. */
const cache = new Map<string, ChipColours>();

export function chipColours(background: string): ChipColours {
  const colours =
    cache.get(background) ?? (cssColor(background) ? { background, color: textColourOn(background) } : {});
  cache.set(background, colours);
  return colours;
}

function textColourOn(background: string): string {
  return determineShade(background) === 'light' ? 'rgba(0, 0, 0, 0.87)' : 'rgba(255, 255, 255, 0.87)';
}
