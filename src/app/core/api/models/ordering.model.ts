import type { DirectionModel, OrderingModel, WireValue } from './api-models';

/** The order of a module's items, as configured by the organiser. */
export interface OrderingConfig {
  order_by: WireValue<typeof OrderingModel.OrderByEnum>;
  /** The sort keys in order of precedence. Used if `order_by` is "field". */
  fields: { field: string; direction: WireValue<typeof DirectionModel.DirectionEnum> }[];
}
