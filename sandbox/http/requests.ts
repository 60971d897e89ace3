import type { HonoRequest } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { ClientErrorStatusCode } from 'hono/utils/http-status';
import type { Login } from '../platform/logins';

/** Ends the request with an error response. If `body` is a string, the response is `{ "detail": body }`. */
export function throwHttpError(status: ClientErrorStatusCode, body: string | object): never {
  throw new HTTPException(status, {
    res: Response.json(typeof body === 'string' ? { detail: body } : body, { status }),
  });
}

export function valueOr404<Value>(value: Value | undefined | null): Value {
  return value ?? throwHttpError(404, 'Not found.');
}

export function findByIdOr404<Row extends { id: number | string }>(
  rows: readonly Row[],
  id: number | string | undefined,
): Row {
  return valueOr404(rows.find((row) => String(row.id) === String(id)));
}

export function requireLogin(c: { var: { login: Login | undefined } }): Login {
  return c.var.login ?? throwHttpError(401, 'Authentication credentials were not provided.');
}

export function requirePerson(c: { var: { login: Login | undefined } }) {
  return requireLogin(c).person;
}

interface Kinds {
  string: string;
  number: number;
  boolean: boolean;
  object: Record<string, unknown>;
  'string[]': string[];
  'number[]': number[];
  'object[]': Record<string, unknown>[];
}

type Shape = Record<string, keyof Kinds | `${keyof Kinds}?`>;

type Body<Fields extends Shape> = {
  [Name in keyof Fields]: Fields[Name] extends `${infer Kind extends keyof Kinds}?`
    ? Kinds[Kind] | null | undefined
    : Kinds[Fields[Name] & keyof Kinds];
};

function isOfKind(value: unknown, kind: string): boolean {
  if (kind.endsWith('?')) return value == null || isOfKind(value, kind.slice(0, -1));
  if (kind.endsWith('[]')) return Array.isArray(value) && value.every((item) => isOfKind(item, kind.slice(0, -2)));
  return typeof value === kind && value !== null && !Array.isArray(value);
}

/** Returns the named fields of the JSON body, validated: `readBody(c, { title: 'string', tags: 'number[]?' })`. */
export async function readBody<const Fields extends Shape>(
  c: { req: Pick<HonoRequest, 'json'> },
  fields: Fields,
): Promise<Body<Fields>> {
  const body = await c.req.json<Record<string, unknown>>().catch(() => throwHttpError(400, 'The body is not JSON.'));
  if (!isOfKind(body, 'object')) throwHttpError(400, 'The body is not an object.');
  for (const [name, kind] of Object.entries(fields)) {
    if (!isOfKind(body[name], kind)) throwHttpError(400, { [name]: [`Expected ${kind}.`] });
  }
  return Object.fromEntries(Object.entries(body).filter(([name]) => Object.hasOwn(fields, name))) as Body<Fields>;
}
