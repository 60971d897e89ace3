import type { ModuleModel, WireValue } from '@core/api/models/api-models';

/** One entry of an event's menu. */
export interface AppModuleRecord {
  id: number;
  name: string;
  /** The server may send types that this app doesn't know. */
  type: string;
  order: number;
  /** A hidden module is missing from the menus, but still opens by its URL. */
  is_visible: boolean;
  icon_toggle: WireValue<typeof ModuleModel.IconToggleEnum>;
  icon_text: string | null;
  icon_img: string | null;
  /** The event's name in API paths. */
  app: string;
}
