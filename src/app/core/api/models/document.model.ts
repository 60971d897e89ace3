import type { IconToggleModel, WireValue } from './api-models';

/** A file that the organisers uploaded. */
export interface Document {
  id: number;
  name: string;
  mimetype: string;
  icon_toggle: WireValue<typeof IconToggleModel.IconToggleEnum>;
  thumbnail: string | null;
  link: string;
  /** Only in full records. If empty, the document is available in all languages. */
  available_languages?: string[];
}

export interface DocumentModuleSettings {
  module: number;
}
