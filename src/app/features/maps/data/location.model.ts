import type { LocationResourceTypeEnum, WireValue } from '@core/api/models/api-models';

export type LocationKind = WireValue<typeof LocationResourceTypeEnum>;

/** A place that another record points to: a map, a pin on a map, or only a name. */
export interface Location {
  /** The id of the map or the pin. */
  id: number;
  location_name: string;
  is_active: boolean;
  model_type?: LocationKind | '' | null;
  /** The location's kind in records that have no `model_type`. */
  resourcetype?: LocationKind;
  /** The id of the map that a pin lies on. */
  map?: number;
}
