import { DirectionModel, OrderingModel } from './api-models';
import type { OrderingConfig } from './ordering.model';

/** Returns a sorted copy. The sort is stable, and items that are missing from a custom order come first. */
export function orderItems<Item extends object>(
  items: readonly Item[],
  ordering: OrderingConfig | null | undefined,
  customIds: readonly unknown[] | null = [],
  idOf: (item: Item) => unknown = (item) => Reflect.get(item, 'id'),
): Item[] {
  switch (ordering?.order_by) {
    case OrderingModel.OrderByEnum.Field:
      return [...items].sort((a, b) => compareByFields(a, b, ordering.fields));
    case OrderingModel.OrderByEnum.Custom: {
      const positions = new Map(customIds?.map((id, position) => [id, position] as const).reverse());
      const positionOf = (item: Item) => positions.get(idOf(item)) ?? -1;
      return [...items].sort((a, b) => positionOf(a) - positionOf(b));
    }
    default:
      return [...items];
  }
}

function compareByFields(a: object, b: object, fields: OrderingConfig['fields']): number {
  for (const { field, direction } of fields) {
    const order = compareKeys(sortKey(a, field), sortKey(b, field));
    if (order !== 0) return direction === DirectionModel.DirectionEnum.Ascending ? order : -order;
  }
  return 0;
}

function sortKey(item: object, field: string): string | number | undefined {
  const value: unknown = Reflect.get(item, field);
  if (value == null) return undefined;
  return typeof value === 'string' ? value.toLowerCase() : Number(value);
}

function compareKeys(a: string | number | undefined, b: string | number | undefined): number {
  if (a === undefined || b === undefined) return Number(a === undefined) - Number(b === undefined);
  if (typeof a === 'string' && typeof b === 'string') return a.localeCompare(b);
  return Number(a > b) - Number(a < b);
}
