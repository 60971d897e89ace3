import { containsText } from '../text/contains-text';

/** The items of which one of the fields holds the term. No term keeps them all. */
export function filterItemsByTerm<Item extends object, Searched extends object = Item>(
  items: Item[],
  term: string | null | undefined,
  fields: readonly NoInfer<keyof Searched>[],
  recordOf = (item: Item) => item as object as Searched,
): Item[] {
  if (!term) return items;
  return items.filter((item) =>
    fields.some((field) => containsText(String(Reflect.get(recordOf(item), field) ?? ''), term)),
  );
}
