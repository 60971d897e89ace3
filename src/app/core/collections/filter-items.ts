/** The items of which one of the fields holds the term, in any letter case. No term keeps them all. */
export function filterItemsByTerm<Item extends object, Searched extends object = Item>(
  items: Item[],
  term: string | null | undefined,
  fields: readonly NoInfer<keyof Searched>[],
  recordOf = (item: Item) => item as object as Searched,
): Item[] {
  if (!term) return items;
  const wanted = term.toLowerCase();
  return items.filter((item) =>
    fields.some((field) =>
      String(Reflect.get(recordOf(item), field) ?? '')
        .toLowerCase()
        .includes(wanted),
    ),
  );
}
