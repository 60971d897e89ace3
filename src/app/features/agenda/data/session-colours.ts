import { cssColor } from '@core/branding/css-color';
import { contrastBetween, determineShade, legibleColor, type ColorText } from '@core/branding/palette';
import type { SessionListItem } from './session.model';

export type Coloured = Pick<SessionListItem, 'list_row_bk_colour' | 'list_row_text_colour'>;

/** With less contrast than this, a text can hardly be seen. */
const VISIBLE = 2;

/**
 * The colours that an organiser has given a session. The theme's show where one is missing or unreadable. A background
 * without a text colour gets one that can be read on it. A text colour without a background gets one if the text would
 * vanish on the theme's.
 */
export function rowColours(
  session: Coloured | null | undefined,
  themeBackground: ColorText,
): { background?: string; text?: string } {
  const text = cssColor(session?.list_row_text_colour);
  const background =
    cssColor(session?.list_row_bk_colour) ??
    (text && contrastBetween(text, themeBackground) < VISIBLE ? legibleColor(themeBackground, text) : undefined);
  return { background, text: text ?? (background && textColourOn(background)) };
}

interface ChipColours {
  background?: string;
  color?: string;
}

/** The colours by background, once worked out: an agenda has few tracks, and shows them on many cards. */
const known = new Map<string, ChipColours>();

export function chipColours(background: string): ChipColours {
  const colours =
    known.get(background) ?? (cssColor(background) ? { background, color: textColourOn(background) } : {});
  known.set(background, colours);
  return colours;
}

function textColourOn(background: string): string {
  return determineShade(background) === 'light' ? 'rgba(0, 0, 0, 0.87)' : 'rgba(255, 255, 255, 0.87)';
}
