/** A path of the REST interface whose values have not been encoded yet. Made by `apiPath`, read by `renderPath`. */
export interface ApiPath {
  readonly literals: readonly string[];
  readonly values: readonly (string | number)[];
}

/** Tags a path so that each value stays one segment, whatever it holds: apiPath`/peoples/${id}/`. */
export function apiPath(literals: TemplateStringsArray, ...values: (string | number)[]): ApiPath {
  return { literals, values };
}

export function renderPath({ literals, values }: ApiPath): string {
  return values.reduce<string>(
    (path, value, index) => path + encodeSegment(value) + (literals[index + 1] ?? ''),
    literals[0] ?? '',
  );
}

/** Throws on a value that no escaping can keep in its place: browsers resolve "%2E%2E" just like "..". */
export function encodeSegment(value: string | number): string {
  const text = String(value);
  if (/^\.{0,2}$/.test(text) || Number.isNaN(value)) throw new Error(`"${text}" cannot be a path segment.`);
  return encodeURIComponent(text);
}

/** The id in an address of a page is the digits that it starts with: "4-acme" and "4." are 4. */
export function parseId(value: unknown): number | undefined {
  return parseWholeId(typeof value === 'string' ? /^\d+/.exec(value)?.[0] : value);
}

/** An id from markup or from a message is digits or nothing. */
export function parseWholeId(value: unknown): number | undefined {
  const text = typeof value === 'number' ? String(value) : value;
  return typeof text === 'string' && /^\d{1,15}$/.test(text) ? Number(text) : undefined;
}
