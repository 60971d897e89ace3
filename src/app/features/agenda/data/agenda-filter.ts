import { FilterModeEnum, type AgendaFilter, type AgendaModuleSettings } from './agenda.model';
import type { SessionListItem } from './session.model';

export function defaultFilter(module?: Pick<AgendaModuleSettings, 'filters_limit_results'>): AgendaFilter {
  const filterMode = module?.filters_limit_results ? FilterModeEnum.Subtractive : FilterModeEnum.Additive;
  return { filterMode, filters: [], locations: [] };
}

export function isEmptyFilter({ filters, locations }: AgendaFilter): boolean {
  return filters.length === 0 && locations.length === 0;
}

/**
 * In additive mode, a session passes if it has at least one of the selected tracks or locations. In any other mode, it
 * needs all of them.
 */
export function passesFilter(session: Pick<SessionListItem, 'tracks' | 'location'>, filter: AgendaFilter): boolean {
  if (isEmptyFilter(filter)) return true;
  const hasTrack = (id: number) => session.tracks.some((track) => track.id === id);
  const hasLocation = (id: number) => !!session.location?.some((location) => location.id === id);
  return filter.filterMode === FilterModeEnum.Additive
    ? filter.filters.some(hasTrack) || filter.locations.some(hasLocation)
    : filter.filters.every(hasTrack) && filter.locations.every(hasLocation);
}

export function offersFilter({ filter_options: { tracks, locations } }: AgendaModuleSettings): boolean {
  return tracks.length > 0 || locations.length > 0;
}
