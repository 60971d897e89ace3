import type { IconToggleModel, WireValue } from './api-models';

/** A file that the organisers uploaded. */
export interface Document {
  id: number;
  name: string;
  mimetype: string;
  icon_toggle: WireValue<typeof IconToggleModel.IconToggleEnum>;
  thumbnail: string | null;
  link: string;
  /** Only in full records. Empty means every language. */
  available_languages?: string[];
}

export interface DocumentModuleSettings {
  module: number;
}
