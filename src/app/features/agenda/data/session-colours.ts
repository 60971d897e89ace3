import { cssColor } from '@core/branding/css-color';
import { contrastBetween, determineShade, legibleColor, type ColorText } from '@core/branding/palette';
import type { SessionListItem } from './session.model';

export type Coloured = Pick<SessionListItem, 'list_row_bk_colour' | 'list_row_text_colour'>;

/** Below this contrast, a text is as good as gone. */
const VISIBLE = 2;

/**
 * A colour that is empty or unreadable is left out, so that the theme's shows. A background alone brings its text, and so
 * does a text its background if it would vanish on the theme's.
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

/** An agenda has few tracks, and many cards. */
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
