/** The items of which one of the fields holds the term, in any letter case. No term keeps them all. */
export function filterItemsByTerm<Item>(
  items: Item[],
  term: string | null | undefined,
  fields: readonly (keyof Item)[],
): Item[];
export function filterItemsByTerm<Item, Searched>(
  items: Item[],
  term: string | null | undefined,
  fields: readonly (keyof Searched)[],
  recordOf: (item: Item) => Searched,
): Item[];
export function filterItemsByTerm(
  items: object[],
  term: string | null | undefined,
  fields: readonly PropertyKey[],
  recordOf = (item: object) => item,
): object[] {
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
