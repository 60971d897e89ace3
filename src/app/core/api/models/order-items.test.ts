import { describe, expect, it } from 'vitest';
import { orderItems } from './order-items';
import type { OrderingConfig } from './ordering.model';

const items = [
  { id: 3, name: 'Beta', floor: 10 },
  { id: 7, name: 'alpha', floor: 10 },
  { id: 9, name: null, floor: 2 },
];
const ids = (rows: { id: number }[]) => rows.map(({ id }) => id);
const by = (...fields: string[]): OrderingConfig => ({
  order_by: 'field',
  fields: fields.map((field) => ({
    field: field.replace('-', ''),
    direction: field.startsWith('-') ? 'descending' : 'ascending',
  })),
});

describe('orderItems', () => {
  it.each<[string, OrderingConfig | undefined, number[]]>([
    ['text regardless of letter case, with missing values last', by('name'), [7, 3, 9]],
    ['in descending order, with missing values first', by('-name'), [9, 3, 7]],
    ['numbers by value, and equal numbers in their original order', by('floor'), [9, 3, 7]],
    ['equal values by the next field', by('-floor', 'name'), [7, 3, 9]],
    ['by a custom order, with unlisted items first', { order_by: 'custom', fields: [] }, [9, 7, 3]],
    ['nothing if there is no configuration', undefined, [3, 7, 9]],
  ])('sorts %s', (_, ordering, expected) => {
    expect(ids(orderItems(Object.freeze(items), ordering, [7, 3]))).toEqual(expected);
  });

  it('sorts names with accents as if they had none', () => {
    const names = ['Zebra', 'Østerport', 'Pelvaro', 'Écluse', 'Dune'].map((name) => ({ name }));
    expect(orderItems(names, by('name')).map(({ name }) => name)).toEqual([
      'Dune',
      'Écluse',
      'Østerport',
      'Pelvaro',
      'Zebra',
    ]);
  });
});
