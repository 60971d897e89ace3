import { parseId } from '@core/api/http/api-path';
import type { AppAction } from './app-action.model';

/** A menu entry that runs actions instead of opening a page. */
export interface DirectLink {
  /** The module's id, which the server may send as a string. */
  id: number | string;
  actions: AppAction[];
}

/**
 * Returns a link's actions, except those that lead back to the link, directly or through other links, and would run
 * forever.
 */
export function actionsWithoutLoops(
  link: DirectLink,
  links: readonly DirectLink[],
  moduleOpenedBy: (action: AppAction) => number | undefined,
): AppAction[] {
  const leadsBack = (action: AppAction, passed: Set<DirectLink>): boolean => {
    const target = moduleOpenedBy(action);
    const next = target === undefined ? undefined : links.find(({ id }) => parseId(id) === target);
    if (next === link) return true;
    if (!next || passed.has(next)) return false;
    passed.add(next);
    return next.actions.some((nextAction) => leadsBack(nextAction, passed));
  };
  return link.actions.filter((action) => !leadsBack(action, new Set()));
}
