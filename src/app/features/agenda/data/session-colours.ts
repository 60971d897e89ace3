import { cssColor } from '@core/branding/css-color';
import { determineShade } from '@core/branding/palette';
import type { SessionListItem } from './session.model';

export type Coloured = Pick<SessionListItem, 'list_row_bk_colour' | 'list_row_text_colour'>;

/** A colour that is empty or unreadable is left out, so that the theme's shows. A background alone brings its text. */
export function rowColours(session?: Coloured | null): { background?: string; text?: string } {
  const background = cssColor(session?.list_row_bk_colour);
  return { background, text: cssColor(session?.list_row_text_colour) ?? (background && textColourOn(background)) };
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
