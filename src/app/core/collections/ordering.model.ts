import type { DirectionModel, OrderingModel, WireValue } from '../models/api-models';

/** How an organiser wants a module's items ordered. */
export interface OrderingConfig {
  order_by: WireValue<typeof OrderingModel.OrderByEnum>;
  /** The sort keys in order of precedence, for "field". */
  fields: { field: string; direction: WireValue<typeof DirectionModel.DirectionEnum> }[];
}
