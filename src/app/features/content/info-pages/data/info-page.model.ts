import type { InfoboothModel, WireValue } from '@core/api/models/api-models';
import type { AppAction } from '@core/navigation/organiser-actions/app-action.model';

/** An info page as it appears in a list. The server calls info pages "booths". */
export interface InfoPageEntry {
  id: number;
  title: string;
  icon_toggle: 'img' | 'text' | 'none';
  icon_img: string | null;
  /** The name of an icon in the icon font. */
  icon_text: string | null;
  /** Whether a tap opens the page or runs `actions`. */
  infobooth_toggle: WireValue<typeof InfoboothModel.InfoboothToggleEnum>;
  actions: AppAction[];
}

export interface InfoPage extends InfoPageEntry {
  banner_img: string | null;
  content_panels: { title: string; content: string }[];
  more: InfoPageEntry[];
}
