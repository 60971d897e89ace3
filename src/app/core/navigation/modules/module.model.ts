import type { ModuleModel, WireValue } from '@core/api/models/api-models';

/** One entry of an event's menu. */
export interface AppModuleRecord {
  id: number;
  name: string;
  /** The server may send kinds that this app does not know. */
  type: string;
  order: number;
  /** A hidden module stays out of the menus but still opens by its address. */
  is_visible: boolean;
  icon_toggle: WireValue<typeof ModuleModel.IconToggleEnum>;
  icon_text: string | null;
  icon_img: string | null;
  /** The owning event, as API paths name it. */
  app: string;
}
