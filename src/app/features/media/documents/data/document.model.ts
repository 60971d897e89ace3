import type { IconToggleModel, WireValue } from '@core/models/api-models';

/** A file that the organisers have uploaded. */
export interface Document {
  id: number;
  name: string;
  mimetype: string;
  icon_toggle: WireValue<typeof IconToggleModel.IconToggleEnum>;
  thumbnail: string | null;
  link: string;
  /** Empty for every language. Left out of lists. */
  available_languages?: string[];
}
