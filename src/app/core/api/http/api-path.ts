/** A REST API path whose values aren't encoded yet. Created by `apiPath`, and rendered by `renderPath`. */
export interface ApiPath {
  readonly literals: readonly string[];
  readonly values: readonly (string | number)[];
}

/** A template tag that keeps each value within its own path segment: apiPath`/peoples/${id}/`. */
export function apiPath(literals: TemplateStringsArray, ...values: (string | number)[]): ApiPath {
  return { literals, values };
}

export function renderPath({ literals, values }: ApiPath): string {
  return values.reduce<string>(
    (path, value, index) => path + encodeSegment(value) + (literals[index + 1] ?? ''),
    literals[0] ?? '',
  );
}

/** Throws on "", ".", ".." and NaN. Encoding the dots wouldn't help, because browsers resolve "%2E%2E" like "..". */
export function encodeSegment(value: string | number): string {
  const text = String(value);
  if (/^\.{0,2}$/.test(text) || Number.isNaN(value)) throw new Error(`"${text}" cannot be a path segment.`);
  return encodeURIComponent(text);
}

/** Parses an id from a page's URL. Only the leading digits count, so "4-acme" and "4." are 4. */
export function parseId(value: unknown): number | undefined {
  return parseWholeId(typeof value === 'string' ? /^\d+/.exec(value)?.[0] : value);
}

/** Parses an id from markup or a message, where it must consist only of digits. */
export function parseWholeId(value: unknown): number | undefined {
  const text = typeof value === 'number' ? String(value) : value;
  return typeof text === 'string' && /^\d{1,15}$/.test(text) ? Number(text) : undefined;
}
