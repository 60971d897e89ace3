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
  /** Percent of the image's width from its left edge, as decimal text. */
  x: string;
  /** Percent of the image's height from its top edge, as decimal text. */
  y: string;
  color: string | null;
  is_active: boolean;
  location_name: string;
}

export interface MapModuleSettings {
  module: number;
  map_ordering: OrderingConfig | null;
  /** The module's maps in the organiser's own order. */
  maps: number[];
}

export interface Size {
  width: number;
  height: number;
}
