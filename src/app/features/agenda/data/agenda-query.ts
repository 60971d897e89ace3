import type { ParamMap } from '@angular/router';
import { parseId, parseWholeId } from '@core/api/http/api-path';
import { AgendaTabEnum, AgendaViewEnum, type AgendaFilter, type AgendaTab, type AgendaView } from './agenda.model';

/** The page state that is kept in the URL, so that a reload or a shared link opens the same view. */
export interface AgendaQuery {
  filter: AgendaFilter;
  filterOpen: boolean;
  tab?: AgendaTab;
  view?: AgendaView;
  /** The start of a local day. */
  date?: number;
}

/** Reads the page state from the URL's query. Ignores invalid values. */
export function readAgendaQuery(query: ParamMap): AgendaQuery {
  const ids = (name: string) => query.getAll(name).flatMap((text) => parseId(text) ?? []);
  return {
    filter: { filterMode: query.get('filterMode') || undefined, filters: ids('filters'), locations: ids('locations') },
    filterOpen: query.get('tracksOpen') === 'true',
    tab: Object.values(AgendaTabEnum).find((tab) => String(tab) === query.get('activeTab')),
    view: Object.values(AgendaViewEnum).find((view) => view === query.get('activeView')),
    date: parseWholeId(query.get('activeDate')),
  };
}

export function writeAgendaQuery({ filter, filterOpen, tab, view, date }: AgendaQuery) {
  return { ...filter, tracksOpen: filterOpen, activeTab: tab, activeView: view, activeDate: date };
}
