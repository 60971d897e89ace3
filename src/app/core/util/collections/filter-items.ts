import { containsText } from '../text/contains-text';

/** Returns the items that contain the term in one of the fields. Without a term, returns all. */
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
