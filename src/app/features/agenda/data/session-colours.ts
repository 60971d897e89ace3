import { determineShade } from '@core/branding/palette';
import type { SessionListItem } from './session.model';

export type Coloured = Pick<SessionListItem, 'list_row_bk_colour' | 'list_row_text_colour'>;

/** A colour that is empty or unreadable is left out, so that the theme's shows. */
export function rowColours(session?: Coloured | null): { background?: string; text?: string } {
  return { background: ifColour(session?.list_row_bk_colour), text: ifColour(session?.list_row_text_colour) };
}

export function chipColours(background: string): { background?: string; color?: string } {
  if (!ifColour(background)) return {};
  const color = determineShade(background) === 'light' ? 'rgba(0, 0, 0, 0.87)' : 'rgba(255, 255, 255, 0.87)';
  return { background, color };
}

function ifColour(text: string | undefined): string | undefined {
  return text && CSS.supports('color', text) ? text : undefined;
}
