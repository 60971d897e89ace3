import { concat, type Observable } from 'rxjs';

const PARTS = ['questions', 'settings'] as const;

export type QandaPart = (typeof PARTS)[number];

/**
 * Reloads the changed parts of a Q&A, or all parts if `changed` is empty. Reloads the questions first, so that they
 * don't wait for the settings.
 */
export function reloadParts<Result>(
  changed: readonly QandaPart[],
  reload: Record<QandaPart, () => Observable<Result>>,
): Observable<Result> {
  const stale = PARTS.filter((part) => changed.length === 0 || changed.includes(part));
  return concat(...stale.map((part) => reload[part]()));
}
