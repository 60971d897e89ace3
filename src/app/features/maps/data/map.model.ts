import type { MapModel, WireValue } from '@core/api/models/api-models';
import type { OrderingConfig } from '@core/api/models/ordering.model';

export interface MapRecord {
  id: number;
  module: number;
  location_name: string;
  map_type: WireValue<typeof MapModel.MapTypeEnum>;
  image: string | null;
  google_link: string | null;
  pindrops: Pindrop[];
}

export interface Pindrop {
  id: number;
  map: number;
  /** The distance from the image's left edge, in percent of the image's width, as a decimal string. */
  x: string;
  /** The distance from the image's top edge, in percent of the image's height, as a decimal string. */
  y: string;
  color: string | null;
  is_active: boolean;
  location_name: string;
}

export interface MapModuleSettings {
  module: number;
  map_ordering: OrderingConfig | null;
  /** The ids of the module's maps, in the organiser's order. */
  maps: number[];
}

export interface Size {
  width: number;
  height: number;
}
