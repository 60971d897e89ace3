import type { AppAction } from '@core/navigation/organiser-actions/app-action.model';

export interface WidgetRow {
  uuid: string;
  /** The id of the row's module. */
  widget: number;
  order: number;
  /** The height, in percent of the grid's width. */
  height: number | string;
}

export interface WidgetColumn {
  uuid: string;
  row: string;
  order: number;
  /** The width, in percent of the grid's width. */
  flex: number;
  icon_image: string | null;
  overlay_text: string | null;
  actions: AppAction[];
}
