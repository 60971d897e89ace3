export function uniqueItems<Item>(items: readonly Item[], isSame?: (a: Item, b: Item) => boolean): Item[] {
  if (!isSame) return [...new Set(items)];
  return items.filter((item, index) => items.findIndex((other) => isSame(other, item)) === index);
}
